using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>Keeps the player from pressing on while a reply is awaited. Only a longer wait is visible, with a saying to read meanwhile.</summary>
public class CtlWaitUI : GameBehaviour
{
    /// <summary>The sayings are the texts "Quote1" to this one.</summary>
    public const int LastQuote = 86;

    /// <summary>A shorter wait would flicker.</summary>
    public const float UnseenSeconds = 0.3f;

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

    /// <summary>If the server is silent, the player reads that: he may check his connection, or the address that he has entered.</summary>
    public override void OnFrame()
    {
        if (i.r is { isCutOff: true }) noticeText.Value = i.lng.getText("ServerSilent");
        waited += Stage.Clock.TrueStep;
        if (waited > UnseenSeconds) show(true);
    }

    private void show(bool seen)
    {
        sheet.Alpha = seen ? 1 : 0;
        sign.Active = seen;
    }

    public virtual string getQuote() => i.lng.getText("Quote" + (Round.ToInt(Stage.Random.NextDouble() * (LastQuote - 1)) + 1));
}
