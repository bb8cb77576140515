using System.Globalization;

namespace Strovia.Game.core;

/// <summary>Hides its object outside a span of days. The last day itself is already outside.</summary>
public class DateActive : Component
{
    private const string DayFormat = "yyyy-MM-dd";

    public string ActiveDateStart = "2020-01-01";
    public string ActiveDateEnd = "2020-10-31";

    public override void OnFrame()
    {
        DateTime now = Services.Device.Now;
        if (Day(ActiveDateStart) is { } start && Day(ActiveDateEnd) is { } end && (now < start || now > end)) node.Active = false;
    }

    private static DateTime? Day(string text) =>
        DateTime.TryParseExact(text, DayFormat, CultureInfo.InvariantCulture, DateTimeStyles.None, out DateTime day) ? day : null;
}
