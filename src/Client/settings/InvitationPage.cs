using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>The page where the player invites friends, and enters the code of the friend who invited him.</summary>
public class InvitationPage : LiveView
{
    [Scene] public Text ownCode, acceptedInvitation;
    [Scene] public SceneObject invitationForm, ownServerHint;

    public override void updateUI()
    {
        ownCode.Value = i.d.username;
        var inviter = i.d.db.Text("interact", "invitationCode");
        invitationForm.Active = inviter == "";
        acceptedInvitation.Object.Active = inviter != "";
        if (inviter != "") acceptedInvitation.Value = i.lng.getText("InviteAccepted").Replace("[1]", u.getTypedText(inviter));
        ownServerHint.Active = Stage.Platform.Option("ownServer") is not null;
    }
}
