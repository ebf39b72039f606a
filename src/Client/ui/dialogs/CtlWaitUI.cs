using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>Keeps the player from pressing anything while the game waits for a reply. Only a longer wait is visible, with a saying to read meanwhile.</summary>
public class CtlWaitUI : GameBehaviour
{
    /// <summary>The number of the last saying. The sayings have the text keys "Quote1", "Quote2" and so on.</summary>
    public const int LastQuote = 86;

    /// <summary>Seconds before a wait becomes visible. Without this delay, the overlay would flicker at each quick reply.</summary>
    public const float UnseenSeconds = 0.3f;

    /// <summary>The same for a wait that begins without a press, because the machine has slept. The player isn't expecting anything yet.</summary>
    private const float UnseenAfterSleep = 2;

    [Scene("notice")] public Text noticeText;
    [Scene] public Panel sheet;
    [Scene] public SceneObject sign;

    private float waited;

    public override void OnEnabled()
    {
        noticeText.Value = getQuote();
        waited = 0;
        show(false);
    }

    /// <summary>Tells the player when the server is silent, so that he can check his connection or the address that he has entered.</summary>
    public override void OnFrame()
    {
        if (i.r is { isCutOff: true }) noticeText.Value = i.lng.getText("ServerSilent");
        waited += Stage.Clock.TrueStep;
        if (waited > (!u.waiting && i.sync is { isWaking: true } ? UnseenAfterSleep : UnseenSeconds)) show(true);
    }

    private void show(bool seen)
    {
        sheet.Alpha = seen ? 1 : 0;
        sign.Active = seen;
    }

    public virtual string getQuote() => i.lng.getText("Quote" + (Round.ToInt(Stage.Random.NextDouble() * (LastQuote - 1)) + 1));
}
