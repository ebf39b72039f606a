namespace Quorvel.Client;

public partial class DataEngine
{
    /// <summary>
    /// Handles the reply to a log-in that adds another account. If its name and password are correct, the device remembers the account, and the
    /// game restarts, so that the player can choose an account.
    /// </summary>
    public virtual void loginTestCallback(BSONObject reply)
    {
        if (takeOtherForm(reply) is { } next)
        {
            r.loginTest(next);
            return;
        }
        if (!succeeded(reply))
        {
            u.waiting = false;
            showErrorInfo(reply, "authenticationFailed");
            return;
        }
        try
        {
            var uuid = reply["uuid"].str;
            if (!d.addAccount(uuid, reply["username"].str, reply["password"].str)) xDebug.LogError("当前 uuid 帐号已经存在 " + uuid);
            d.settle(uuid);
            needRestart = true;
        }
        catch
        {
            u.waiting = false;
            u.toast(lng.getText("unknownError"), "red");
            throw;
        }
    }

    public virtual void setInvitationCallback(BSONObject reply)
    {
        if (succeeded(reply))
        {
            d.db["interact"].SetField("invitationCode", reply["invitationCode"].str);
            u.toast(lng.getText("InvitationActivated"), "green");
        }
        else if (reply["failReason"]?.str == "verificationFailed") u.toast(lng.getText("InvitationRefused"), "red");
        else showErrorInfo(reply);
    }
}
