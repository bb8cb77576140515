using System.Text;

namespace Strovia.Game.online;

/// <summary>
/// Reads the values of a message from another player one after the other. An invalid value throws <see cref="InvalidDataException"/>.
/// </summary>
internal sealed class CallReader(byte[] message) : BinaryReader(new MemoryStream(message), new UTF8Encoding(false, true))
{
    public int ReadFrame() => ThrowIfInvalid(ReadInt32(), Validator.IsValidFrame);
    public int ReadCheckedInt32() => ThrowIfInvalid(ReadInt32(), Validator.IsValidCount);
    public int ReadState() => ThrowIfInvalid(ReadInt32(), KnownStates.Has);
    public float ReadCheckedSingle() => ThrowIfInvalid(ReadSingle(), Validator.IsValidAmount);
    public Vec3 ReadPosition() => ThrowIfInvalid(ReadVector(), Validator.IsValidPosition);
    public Vec3 ReadScale() => ThrowIfInvalid(ReadVector(), Validator.IsValidSize);
    public Vec3 ReadVelocity() => ThrowIfInvalid(ReadVector(), Validator.IsValidSpeed);
    public byte[] ReadByteArray() => ReadBytes(ReadUInt16());

    private Vec3 ReadVector() => new(ReadSingle(), ReadSingle(), ReadSingle());

    private static T ThrowIfInvalid<T>(T value, Func<T, bool> isValid) => isValid(value) ? value : throw new InvalidDataException($"{value} isn't a valid value");
}
