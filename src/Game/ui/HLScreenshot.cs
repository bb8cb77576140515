namespace Strovia.Game.ui;

/// <summary>Saves a screenshot in the data folder, or shows a saved one as its node's image.</summary>
public sealed class HLScreenshot : Component
{
    private const string Extension = ".png";

    /// <summary>File name of the picture to show. OnStart turns it into the full path.</summary>
    public string displayFileName = "";

    /// <summary>The file is written a little later.</summary>
    public static string Capture(string fileName)
    {
        string file = WithExtension(fileName);
        Services.Device.SaveScreenshot(file);
        Services.Log.Info("Screenshot saved to: " + file);
        return file;
    }

    public static string PathOf(string fileName) => Path.Combine(Services.Device.DataFolder, WithExtension(fileName));

    private static string WithExtension(string name) => name.EndsWith(Extension, StringComparison.Ordinal) ? name : name + Extension;

    public override void OnStart()
    {
        if (string.IsNullOrEmpty(displayFileName)) return;
        displayFileName = PathOf(displayFileName);
        Services.Log.Info("Show Screenshot path: " + displayFileName);
        if (!File.Exists(displayFileName)) Services.Log.Error("File not found: " + displayFileName);
        else if (Services.Device.LoadPicture(displayFileName) is { } picture) Get<Image>().Sprite = picture;
        else Services.Log.Error("Failed to load image: " + displayFileName);
    }
}
