namespace CompressString;

public static class StringCompressor
{
    public static string CompressString(string text) => throw new NotImplementedException();
    public static string DecompressString(string compressedText) => throw new NotImplementedException();
}
