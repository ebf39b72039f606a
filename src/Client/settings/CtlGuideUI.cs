using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>
/// The screen with the settings and the guide to the rules. This class fills in the settings of the device and of the account.
/// </summary>
public class CtlGuideUI : GameBehaviour
{
    internal const string QualityLevel = "QualityLevel";

    /// <summary>How many steps the slider has. If this were a double, some levels would be one higher when they are read back from the slider.</summary>
    private const float Steps = IPlatform.HighestQuality;

    [Scene("sliderObj")] public Slider slider;
    [Scene("qualityTitle")] public Text qualityTitleText;
    [Scene] public Toggle musicSwitch;
    [Scene("accountName")] public Text accountNameText;
    [Scene("yourPwd")] public Text yourPwdText;
    [Scene] public SceneObject switchAccountBtn, chooseNameBtn;

    /// <summary>The level stored on the device; -1 if nobody has chosen one.</summary>
    public int storedQualityLevel;

    public override void OnEnabled()
    {
        storedQualityLevel = (int)Preferences.GetNumber(QualityLevel, -1);
        var level = storedQualityLevel < 0 ? IPlatform.UsualQuality : storedQualityLevel;
        if (storedQualityLevel < 0) Preferences.Set(QualityLevel, level);
        ShowQuality(level);
        slider.SetSilently(level / Steps);

        musicSwitch.SetSilently(!u.ctlAudio.isMusicMuted);

        accountNameText.Value = i.d.username;
        // Always eight asterisks, so that they don't even show the password's length.
        yourPwdText.Value = i.lng.getText("PwdTitle") + " : ********";
        chooseNameBtn.Active = i.d.db.Flag("playerInfo", "isAuto");
        switchAccountBtn.Active = Preferences.GetText("localAccounts") != "";
    }

    public virtual void OnSliderChange()
    {
        storedQualityLevel = (int)Preferences.GetNumber(QualityLevel, -1);
        var level = (int)MathF.Ceiling(slider.Value * Steps);
        if (level == storedQualityLevel) return;
        ShowQuality(level);
        Preferences.Set(QualityLevel, level);
        Stage.Platform.Quality = level;
    }

    public virtual void OnMusicChange()
    {
        if (musicSwitch.Value) u.ctlAudio.unmuteMusic();
        else u.ctlAudio.muteMusic();
        Preferences.Set(CtlAudio.NoMusic, musicSwitch.Value ? 0 : 1);
    }

    /// <summary>Does nothing: kept as part of the public interface.</summary>
    public virtual void closeUI()
    {
    }

    private void ShowQuality(int level) => qualityTitleText.Value = i.lng.getText("GameQuality") + " " + level;
}
