using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>The server's announcement to all players.</summary>
public class CtlAnnouncementUI : GameBehaviour
{
    [Scene("info")] public Text infoText;
    [Scene] public Text okTitle;

    public override void OnEnabled()
    {
        i.r?.translateAnnouncement();
        infoText.Value = i.r?.announcementMsg.Replace("\\n", "\n");
        // Each piece of news is a paragraph of its own.
        infoText.Instead = infoText.Value?.Replace("\n", "\n\n");
    }
}
