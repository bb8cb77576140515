namespace Strovia.Game.online;

/// <summary>Serialises a call and its values for <see cref="CallReader"/>.</summary>
internal static class CallWriter
{
    public static byte[] Write(RoomCall call, params ReadOnlySpan<object> values)
    {
        var message = new MemoryStream();
        using var writer = new BinaryWriter(message);
        writer.Write((byte)call);
        foreach (object value in values)
        {
            switch (value)
            {
                case int n: writer.Write(n); break;
                case float n: writer.Write(n); break;
                case Vec3 v:
                    writer.Write(v.x);
                    writer.Write(v.y);
                    writer.Write(v.z);
                    break;
                case byte[] bytes:
                    writer.Write((ushort)bytes.Length);
                    writer.Write(bytes);
                    break;
                default: writer.Write((string)value ?? ""); break;
            }
        }
        return message.ToArray();
    }
}
