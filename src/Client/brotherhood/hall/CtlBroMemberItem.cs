using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>A member in the hall. If the player may do something with him, there is a button for it.</summary>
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
    /// Whether the player may do something with this member: everybody may leave, officers may send members away, and the president may do everything.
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
