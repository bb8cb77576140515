using Strovia.Game.frontend;
using Strovia.Tests.ui;

namespace Strovia.Tests.frontend;

public sealed class SettingsTests : IDisposable
{
    private readonly TestSession session = new();
    private readonly IDevice originalDevice = Services.Device;
    private readonly ILocale originalLocale = Services.Locale;

    public SettingsTests() => _ = new FakeInput();

    public void Dispose()
    {
        (Services.Device, Services.Locale) = (originalDevice, originalLocale);
        World.Reset();
        session.Dispose();
    }

    private static uiSettings OpenSettings()
    {
        uiSettings settings = World.Instantiate("uiSettings")!.Get<uiSettings>();
        FakeInput.RunFrames(2);
        return settings;
    }

    [Theory]
    [InlineData("Gast 3015", true)]
    [InlineData("Gustav", false)]
    public void GuestNameInAnyLanguageCountsAsUnnamed(string name, bool isUnnamed)
    {
        Global.playerName = name;
        Assert.Equal(isUnnamed, uiAccounts.IsPlayerUnnamed);
    }

    [Fact]
    public void SettingsAreKeptAfterRestart()
    {
        uiSettings settings = OpenSettings();
        settings.btnMusic();
        settings.OnMusicVolumeChanged(.5f);
        settings.OnSfxVolumeChanged(3);
        settings.btnStyle(2);
        settings.btnButtonSize(2);
        settings.btnLayout(2);
        settings.btnGraphicQuality(60);
        settings.btnLowRes();
        settings.btnControllerLayout(3);
        settings.btnBack();
        session.Restart(Services.Prefs);
        Global.loadRecord();
        uiSettings.ApplyQuality();
        Assert.Equal((60, 0), (Services.Device.FrameRate, Services.Device.QualityIndex));
        settings.btnLowRes();
        settings.btnGraphicQuality(30);
        Common common = World.Add(new Node("visit")).Add<Common>();     // another server is another session
        World.StartNewComponents();
        World.DestroyNow(common.node);
        Assert.Equal((30, 0), (Services.Device.FrameRate, Services.Device.QualityIndex));
        Assert.Equal((false, true, .5f, 1), (Global.hasMusic, Global.hasSound, Global.musicVolume, Global.sfxVolume));
        Assert.Equal((2, 2, 2, 30), (Global.btnStyle, Global.btnSize, Global.btnLayout, Global.qualityLevel));
        Assert.Equal((3, 2, false), (Global.gamepadLayout, Global.gamepadABXYBAYX, Global.isGamepadNeutral));
        settings.btnControllerNeutral();
        Assert.Equal((1, true), (Global.gamepadLayout, Global.isGamepadNeutral));
    }

    [Theory]
    [InlineData("de", "zh-TW", "en")]
    [InlineData("zh-TW", "en", "de")]
    [InlineData("??", "zh-TW", "de")]
    public void LanguageChoiceWrapsAround(string currentLanguage, string previousLanguage, string nextLanguage)
    {
        uiSettings settings = OpenSettings();
        Services.Locale = new FakeLocale { Language = currentLanguage };
        settings.btnLanguageLeft();
        Assert.Equal(previousLanguage, Services.Locale.Language);
        Services.Locale.Language = currentLanguage;
        settings.btnLanuageRight();
        Assert.Equal(nextLanguage, Services.Locale.Language);
    }

    [Fact]
    public void WithoutLowDetailOnlyTheFrameRateIsReduced()
    {
        Services.Device = new TestDevice { QualityLevels = ["Fancy", "High"], QualityIndex = 1 };
        OpenSettings().btnGraphicQuality(30);
        Assert.Equal((30, 1), (Services.Device.FrameRate, Services.Device.QualityIndex));
    }

    private sealed class FakeLocale : ILocale
    {
        public bool HasText(string textKey) => true;
        public string GetText(string textKey) => textKey;
        public string Language { get; set; }
        public event Action LanguageChanged { add { } remove { } }
        IReadOnlyList<string> ILocale.Languages => ["de", "en", "zh-TW"];
    }
}
