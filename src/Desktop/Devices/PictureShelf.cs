using Strovia.Engine;

namespace Strovia.Desktop.Devices;

/// <summary>A desktop has no dialog for sharing, so shared pictures are saved in the player's pictures folder.</summary>
/// <param name="place">Replaces that folder.</param>
internal sealed class PictureShelf(string? place = null) : IShare
{
    public bool File(string file, string type, string message, string title)
    {
        try
        {
            string own = place ?? Environment.GetFolderPath(Environment.SpecialFolder.MyPictures, Environment.SpecialFolderOption.Create);
            string shelf = Directory.CreateDirectory(Path.Combine(own, title)).FullName;
            string name = $"{Path.GetFileNameWithoutExtension(file)} {DateTime.Now:yyyy-MM-dd HH-mm-ss}{Path.GetExtension(file)}";
            System.IO.File.Copy(file, Path.Combine(shelf, name), overwrite: true);
            return true;
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException or ArgumentException)
        {
            Services.Log.Error("The picture can't be shared: " + e.Message);
            return false;
        }
    }
}
