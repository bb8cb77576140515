using System.Reflection;
using System.Security.Cryptography;
using System.Text;

namespace Strovia.Game.core;

/// <summary>
/// Obfuscates saved texts with AES. Password and salt are part of the build, so that every program built alike reads the same saves; whoever has the
/// program can find them, so this protects no secrets.
/// </summary>
public static class EncDec
{
    private const int IVLength = 16;

    private static readonly (byte[] Key, byte[] IV) saveKeys = DeriveKeys(ReadBuildSetting("SavePassword"), ReadBuildSetting("SaveSalt"));

    /// <summary>The text as Base64 of initialization vector (IV) and cipher text; null when it can't be encrypted.</summary>
    public static string? Encrypt(string text)
    {
        byte[]? cipher = Encrypt(Encoding.UTF8.GetBytes(text), saveKeys.Key, saveKeys.IV);
        return cipher == null ? null : Convert.ToBase64String(cipher);
    }

    public static string Decrypt(string text)
    {
        byte[] data = Convert.FromBase64String(text);
        if (data.Length <= IVLength) throw new CryptographicException("the text is too short");
        return Encoding.UTF8.GetString(Decrypt(data[IVLength..], saveKeys.Key, data[..IVLength]));
    }

    public static byte[]? Encrypt(byte[] data, byte[] key, byte[] iv)
    {
        try
        {
            using Aes aes = Aes.Create();
            aes.Key = key;
            return [.. iv, .. aes.EncryptCbc(data, iv)];
        }
        catch (CryptographicException e)
        {
            Services.Log.Error("Cryptographic error: " + e.Message);
            return null;
        }
    }

    public static byte[] Decrypt(byte[] data, byte[] key, byte[] iv)
    {
        using Aes aes = Aes.Create();
        aes.Key = key;
        return aes.DecryptCbc(data, iv);
    }

    /// <summary>Derives key and IV. All saves depend on every bit of the result, so the odd second GetBytes on the same object has to stay.</summary>
    internal static (byte[] Key, byte[] IV) DeriveKeys(string password, string salt)
    {
#pragma warning disable SYSLIB0041
        using PasswordDeriveBytes bytes = new(password, Encoding.ASCII.GetBytes(salt));
        return (bytes.GetBytes(32), bytes.GetBytes(IVLength));
#pragma warning restore SYSLIB0041
    }

    private static string ReadBuildSetting(string name) =>
        typeof(EncDec).Assembly.GetCustomAttributes<AssemblyMetadataAttribute>().First(a => a.Key == name).Value
            ?? throw new InvalidOperationException($"the build has no {name}");
}
