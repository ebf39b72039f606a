using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>Shown while a reply is awaited, with a saying to read meanwhile.</summary>
public class CtlWaitUI : GameBehaviour
{
    /// <summary>The sayings are the texts "Quote1" to this one.</summary>
    public const int LastQuote = 86;

    [Scene("notice")] public Text noticeText;

    public override void OnEnabled() => noticeText.Value = getQuote();

    /// <summary>Whoever waits for nothing may look at his connection, or at the address that he has given.</summary>
    public override void OnFrame()
    {
        if (i.r is { isCutOff: true }) noticeText.Value = i.lng.getText("ServerSilent");
    }

    public virtual string getQuote() => i.lng.getText("Quote" + (Round.ToInt(Stage.Random.NextDouble() * (LastQuote - 1)) + 1));
}
