using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>The president writes the announcement that members see in the hall.</summary>
public class CtlBroAnnounceUI : GameBehaviour
{
    /// <summary>The length limit of an announcement, in UTF-16 characters. The server has the same limit.</summary>
    public const int LongestText = 100;

    /// <summary>The announcement as it will be sent. It is set when the player leaves the field.</summary>
    public string announcementText = "";

    [Scene("announcement")] public InputField announcementInputField;

    public virtual void OnEndEdit()
    {
        // Requests can't contain line breaks. Spaces take their place, so that words don't run together.
        announcementText = u.censorInput(announcementInputField.Value.Replace('\n', ' '));
        if (announcementText.Length <= LongestText) return;
        announcementInputField.Value = announcementText = announcementText[..LongestText];
        u.toast(i.lng.getText("MsgMax100"), "red");
    }

    public virtual void doAnnounce()
    {
        if (string.IsNullOrWhiteSpace(announcementText))
        {
            u.toast(i.lng.getText("BroAnnounceHint"), "red");
            return;
        }
        if (!i.isPresident() || u.mustWait(nameof(i.r.brotherhoodAnnounce))) return;
        i.r.brotherhoodAnnounce(Row.Of(("announcement", announcementText)));
        i.brotherhood.SetField("brotherhoodDesc", announcementText);
        announcementInputField.Value = announcementText = "";
        Object.Active = false;
    }
}
