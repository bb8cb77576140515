namespace Strovia.Desktop;

internal static class Program
{
    private static int Main(string[] args)
    {
        Console.WriteLine($"nothing to run yet ({args.Length} arguments)");
        return 0;
    }
}
