using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>
/// Promotes or demotes another member or sends him away, and lets the player himself leave the brotherhood. What happens to another
/// member is shown at once, without waiting for the server.
/// </summary>
public class CtlBroManageUI : BrotherhoodView
{
    /// <summary>The id of the member whom the screen is about.</summary>
    public string targetUUID = "";

    /// <summary>What the player is asked to confirm: "promote", "demote", "kick" or "quit"; empty if there is no question.</summary>
    public string mode = "";

    [Scene("targetName")] public Text targetNameText;
    [Scene] public Text targetTitle;
    [Scene] public SceneObject promoteButton, demoteButton, kickButton, quitButton;
    [Scene("broConfirmUI")] public SceneObject confirmUI;
    [Scene("broConfirmUI/infoLable")] public Text confirmNoticeText;
    [Scene("broConfirmUI/okTitle")] public Text yesTitleText;
    [Scene("broConfirmUI/okButton")] public Button yesButton;

    private XSONObject members => i.brotherhood.At("members");
    private XSONObject target => members.At(targetUUID);

    public override void OnDisabled() => closePopupUI();

    public override void updateUI()
    {
        // The screen closes when the member has left, or when a war has begun: during a war, nobody is promoted, demoted or sent away.
        if (target is null || i.isBrotherhoodInWar())
        {
            Object.Active = false;
            return;
        }
        targetNameText.Value = u.getBroMemberName(targetUUID);
        targetTitle.Value = u.getBroMemberTitle(targetUUID);
        var (own, president, officer) = (targetUUID == i.d.uuid, i.isPresident(), i.isOfficer(targetUUID));
        promoteButton.Active = !own && president;
        demoteButton.Active = !own && president && officer;
        kickButton.Active = !own && (president || i.isOfficer() && !officer);
        quitButton.Active = own || !president && !i.isOfficer();
    }

    public virtual void openPromoteConfirm()
    {
        var leads = i.isOfficer(targetUUID);
        var question = i.lng.getText("PromoteConfirm").Replace("[1]", u.getGreenText(i.lng.getText(leads ? "BroLeader" : "BroOfficer")));
        if (leads) question += "\n" + i.lng.getText("LeadPasses").Replace("[1]", u.getTypedText(u.getBroMemberName(targetUUID)));
        if (i.isPresident()) ask("promote", "Promote", question);
    }

    public virtual void openDemoteConfirm()
    {
        if (i.isPresident() && i.isOfficer(targetUUID)) ask("demote", "Demote", i.lng.getText("DemoteConfirm"));
    }

    public virtual void openKickConfirm()
    {
        if (i.isOfficer()) ask("kick", "Kick", i.lng.getText("KickConfirm"));
    }

    public virtual void openQuitConfirm() => ask("quit", "Quit", i.lng.getText(i.getBroMemberCount() == 1 ? "QuitLastConfirm" : "QuitConfirm"));

    public virtual void confirm()
    {
        if (target is not { } member || u.mustWait(mode switch
        {
            "promote" => nameof(i.r.promoteOfficer),
            "demote" => nameof(i.r.demoteOfficer),
            "kick" => nameof(i.r.kickMember),
            _ => nameof(i.r.quitBrotherhood),
        })) return;
        var request = Row.Of((mode switch { "promote" => "promoteID", "demote" => "demoteID", _ => "memberID" }, targetUUID));
        switch (mode)
        {
            case "promote":
                i.r.promoteOfficer(request);
                if (member.Int("officer") == 1) pass(member);
                else member.SetField("officer", 1);
                break;
            case "demote" when member.Int("officer") == 1:
                i.r.demoteOfficer(request);
                member.SetField("officer", 0);
                break;
            case "kick":
                i.r.kickMember(request);
                members.RemoveField(targetUUID);
                i.brotherhood.SetField("currentMember", members.Count);
                break;
            case "quit":
                i.r.quitBrotherhood(request);
                u.waiting = true;
                break;
            default:
                return;
        }
        Object.Active = false;
    }

    /// <summary>Closes the question without an answer.</summary>
    public virtual void closePopupUI()
    {
        mode = "";
        confirmUI.Active = false;
    }

    /// <summary>Makes another member president in the player's place.</summary>
    private void pass(XSONObject next)
    {
        members.At(i.d.uuid)?.SetField("president", 0);
        next.SetField("president", 1);
        i.brotherhood.SetField("president", next.Text("memberName"));
    }

    private void ask(string deed, string title, string question)
    {
        (mode, confirmNoticeText.Value) = (deed, question);
        confirmUI.Active = true;
        // Showing the button resets its title and style, so they are set afterwards.
        yesTitleText.Value = i.lng.getText(title);
        yesTitleText.Style = yesButton.Style = deed is "quit" or "kick" ? "danger" : "primary";
    }
}
