using System.Collections;
using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>Gives a guest's account a name and a password while the game goes on.</summary>
public partial class DataEngine
{
    private Routine bindingRequest;

    public virtual void bindAccount(string username, string password, string invitationCode, string nation, int longitude, int latitude)
    {
        enteredInvitation = invitationCode;
        r.bindAccount(identity(username, password, invitationCode, nation, longitude, latitude));
        if (bindingRequest is null or { Finished: true }) bindingRequest = Run(checkBindAccountResult());
    }

    public virtual IEnumerator checkBindAccountResult()
    {
        while (string.IsNullOrEmpty(r.bindAccountResultStr)) yield return null;
        var job = new Gear("method", checkBindAccountResultThread);
        job.run();
        while (!job.gearUp) yield return null;
        if (bindResult) u.endBindOverlay();
        else u.waiting = false;
        if (allowDebug) xDebug.Log(u.getGreenText("BindAccount 处理结束"));
    }

    public virtual void checkBindAccountResultThread()
    {
        var text = Interlocked.Exchange(ref r.bindAccountResultStr, null);
        bindResult = false;
        try
        {
            var reply = new BSONObject(text);
            if (succeeded(reply))
            {
                takeIdentity(reply);
                bindResult = true;
                u.toast(lng.getText("BindSuccess"), "green");
                checkInvitation();
            }
            else showErrorInfo(reply);
        }
        catch (Exception exception)
        {
            ExceptionHandler(exception);
            u.toast(lng.getText("unknownError"), "red");
        }
    }

    private void takeIdentity(BSONObject reply)
    {
        var (name, nation) = (reply["username"].str, reply["nation"].str);
        lock (Database.gate)
        {
            // The player gets no reward for what his new nation achieved before he chose it.
            player.SetField("activeNationToken", d.db.Text("councils", "current", "policies", "nationMission", nation + "Token"));
            player.Set(("username", name), ("password", reply["password"].str), ("nation", nation), ("isAuto", reply["isAuto"].b));
            player["location"].Set(("longitude", reply["longitude"].n), ("latitude", reply["latitude"].n));
            (d.username, d.password, d.timer) = (name, reply["password"].str, 0);
            if (isPlayerInBrotherhood()) renameMember(name, nation);
            if (reply["invitationCode"] is { } code) d.db["interact"].SetField("invitationCode", code.str);
        }
        updateCityCacheOnLocationChange();
        syncLocalDBThread();
        d.writeAuthToFile();
        d.setDefaultAccount(d.uuid, d.username, d.password);
    }

    private void renameMember(string name, string nation)
    {
        var brotherhood = d.db["brotherhood"];
        if (isPresident()) brotherhood.Set(("president", name), ("brotherhoodNation", nation));
        brotherhood["members"]?[d.uuid]?.SetField("memberName", name);
    }
}
