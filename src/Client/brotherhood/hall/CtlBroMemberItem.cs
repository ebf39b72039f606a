using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>A member on the hall's list. If the player is allowed to manage him, a button opens the screen for that.</summary>
public class CtlBroMemberItem : GameBehaviour
{
    /// <summary>The member's id.</summary>
    public string memberID = "";

    [Scene("memberTitle")] public Text memberTitleText;
    [Scene("memberName")] public Text memberNameText;
    [Scene("memberHonor")] public Text memberHonorText;
    [Scene("memberContribution")] public Text memberContributionText;
    [Scene] public SceneObject operateButton;

    /// <summary>
    /// Whether to show the button: everybody sees it in his own row, officers also in the rows of ordinary members, and the president in every row.
    /// </summary>
    private bool isManaged => memberID == i.d.uuid || i.isPresident() || i.isOfficer() && !i.isOfficer(memberID) && !i.isPresident(memberID);

    public virtual void manualUpdate()
    {
        memberTitleText.Value = u.getBroMemberTitle(memberID);
        memberNameText.Value = u.getBroMemberName(memberID);
        memberHonorText.Value = u.getBroMemberHonor(memberID);
        memberContributionText.Value = u.getBroMemberContribution(memberID);
        operateButton.Active = isManaged;
        Get<Panel>().ShowReady(memberID == i.d.uuid);
    }

    public virtual void manage()
    {
        if (i.isBrotherhoodInWar())
        {
            u.toast(i.lng.getText("BroManageWait"), "red");
            return;
        }
        u.ctlBroManageUI.targetUUID = memberID;
        u.broManageUI.Active = true;
    }
}
