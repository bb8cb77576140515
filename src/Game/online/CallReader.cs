using System.Text;

namespace Strovia.Game.online;

/// <summary>Reads what others have sent, one value after the other. What can't be a value throws <see cref="InvalidDataException"/>.</summary>
internal sealed class CallReader(byte[] message) : BinaryReader(new MemoryStream(message), new UTF8Encoding(false, true))
{
    public float Number() => ReadSingle() is var n && float.IsFinite(n) ? n : throw new InvalidDataException("not a number");
    public Vec3 Vector() => new(Number(), Number(), Number());
    public byte[] Bytes() => ReadBytes(ReadUInt16());
}
