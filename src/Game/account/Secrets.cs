using System.Security.Cryptography;
using System.Text;

namespace Strovia.Game.account;

/// <summary>
/// Encrypted preferences, for passwords and session tokens. The key never leaves this device. Values that are still stored in the clear can be read, and
/// are encrypted when they are next written.
/// </summary>
internal static class Secrets
{
    private const string Mark = "sealed:";
    private const int NonceLength = 12, TagLength = 16;

    /// <summary>Cache of the last values, since tokens are read in every frame.</summary>
    private static readonly Dictionary<string, (string Stored, string Text)> known = new(StringComparer.Ordinal);

    public static string Read(string key, string otherwise = "")
    {
        string stored = Services.Prefs.Text(key, otherwise);
        if (!stored.StartsWith(Mark, StringComparison.Ordinal)) return stored;
        if (known.TryGetValue(key, out var last) && last.Stored == stored) return last.Text;
        string text = Open(stored[Mark.Length..]) ?? otherwise;
        known[key] = (stored, text);
        return text;
    }

    public static void Write(string key, string text) => Services.Prefs.Set(key, string.IsNullOrEmpty(text) ? "" : Mark + Seal(text));

    private static string Seal(string text)
    {
        byte[] clear = Encoding.UTF8.GetBytes(text), whole = new byte[NonceLength + TagLength + clear.Length];
        RandomNumberGenerator.Fill(whole.AsSpan(0, NonceLength));
        using var aes = new AesGcm(Services.Device.SecretKey, TagLength);
        aes.Encrypt(whole.AsSpan(0, NonceLength), clear, whole.AsSpan(NonceLength + TagLength), whole.AsSpan(NonceLength, TagLength));
        return Convert.ToBase64String(whole);
    }

    private static string? Open(string text)
    {
        try
        {
            byte[] whole = Convert.FromBase64String(text), clear = new byte[whole.Length - NonceLength - TagLength];
            using var aes = new AesGcm(Services.Device.SecretKey, TagLength);
            aes.Decrypt(whole.AsSpan(0, NonceLength), whole.AsSpan(NonceLength + TagLength), whole.AsSpan(NonceLength, TagLength), clear);
            return Encoding.UTF8.GetString(clear);
        }
        catch (Exception e) when (e is CryptographicException or FormatException or OverflowException)
        {
            Services.Log.Error("A secret of this device can't be read any more; the player signs in anew.");
            return null;
        }
    }
}
