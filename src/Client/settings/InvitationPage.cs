using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>How the player invites friends, and whose invitation he follows himself.</summary>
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
