namespace Strovia.Game.frontend;

/// <summary>Keeps the link that the game was opened with. Some links show an advert on the title.</summary>
public sealed class HLProcessDeepLinkMngr : Component
{
    public const string NoLink = "[none]";

    public static HLProcessDeepLinkMngr? Instance;
    public static string deeplinkURL = NoLink;

    public override void OnCreate()
    {
        if (Exists(Instance))
        {
            Destroy(node);
            return;
        }
        Instance = this;
        string link = Services.Device.LaunchLink;
        if (link == "") deeplinkURL = NoLink;
        else onDeepLinkActivated(link);
    }

    /// <summary>Keeps the link. If it names an advert, the title shows that: now, or when it opens.</summary>
    public void onDeepLinkActivated(string url)
    {
        deeplinkURL = url;
        uiTitle? title = uiTitle.instance;
        if (url.EndsWith("event1", StringComparison.Ordinal)) ShowNowOrLater(static title => title.btnEvent1(), ref uiTitle.showEvent1);
        else if (url.EndsWith("event2", StringComparison.Ordinal)) ShowNowOrLater(static title => title.btnEvent2(), ref uiTitle.showEvent2);
        else if (url.EndsWith("event3", StringComparison.Ordinal)) ShowNowOrLater(static title => title.btnEvent3(), ref uiTitle.showEvent3);

        void ShowNowOrLater(Action<uiTitle> openAdvert, ref bool isDue)
        {
            if (Exists(title)) openAdvert(title);
            else isDue = true;
        }
    }
}
