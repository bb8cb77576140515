using System.Globalization;

namespace Strovia.Game.ui;

/// <summary>Hides its object before a day and from another day on.</summary>
public sealed class DateActive : Component
{
    public string ActiveDateStart = "2020-01-01", ActiveDateEnd = "2020-10-31";

    public override void OnFrame()
    {
        if (ParseDay(ActiveDateStart) is not { } start || ParseDay(ActiveDateEnd) is not { } end) return;
        DateTime now = Services.Device.Now;
        if (now < start || now > end) node.Active = false;
    }

    private static DateTime? ParseDay(string text) =>
        DateTime.TryParseExact(text, "yyyy-MM-dd", CultureInfo.InvariantCulture, DateTimeStyles.None, out DateTime day) ? day : null;
}
