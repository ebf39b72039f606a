using System.Collections;

namespace Quorvel.Client;

/// <summary>How the player founds, joins and leaves a brotherhood.</summary>
public partial class DataEngine
{
    public virtual int getBrotherhoodCreatePrice() => d.db.Int("gameSettings", "brotherhoodPirce");

    /// <summary>Founds a brotherhood. The caller checks that the player can pay.</summary>
    public virtual void createBrotherhood(string brotherhoodName, string brotherhoodIcon, string brotherhoodNation, string brotherhoodDesc)
    {
        if (isOrdered(nameof(r.brotherhoodCreate))) return;
        var request = XSONObject.obj.With(
            ("brotherhoodName", brotherhoodName), ("brotherhoodIcon", brotherhoodIcon), ("brotherhoodNation", brotherhoodNation), ("brotherhoodDesc", brotherhoodDesc));
        order(nameof(r.brotherhoodCreate), request, XSONObject.obj.With(("resource", XSONObject.obj.With(("material", getBrotherhoodCreatePrice())))), isAwaited: true);
    }

    public virtual void brotherhoodCreateCallback(BSONObject reply)
    {
        u.waiting = false;
        if (succeeded(reply))
        {
            // If the answer comes late, after the player has already left the new brotherhood, it contains no record.
            if (reply["brotherhoodData"] is { } founded) enterBrotherhood(founded.ToXSONObject());
            u.toast(lng.getText("BroCreated"), "green");
        }
        else if (reply["failReason"]?.str == "usernameTaken") u.toast(lng.getText("BroNameTaken"), "red");
        else
        {
            showErrorInfo(reply, "BroNameTaken");
            // Perhaps another brotherhood has just accepted the player. The next heartbeat finds out, so it is sent soon.
            tellSoon();
        }
    }

    /// <summary>Waits for the answer to a request that the caller has sent itself, and pays if the brotherhood was founded.</summary>
    public virtual IEnumerator checkBrotherhoodCreateResult()
    {
        while (r.broCreaetResult is null) yield return null;
        var reply = r.broCreaetResult;
        r.broCreaetResult = null;
        if (succeeded(reply)) decMaterial(getBrotherhoodCreatePrice());
        brotherhoodCreateCallback(reply);
    }

    public virtual void brotherhoodGetList()
    {
        r.brotherhoodGetList(Row.Of(("nation", getPlayerNation())));
        analysisEvent("brotherhoodGetList", "", "", 1);
    }

    [Obsolete("Always returns the same value: kept as part of the public interface.")] public virtual XSONObject getBrotherhoodJoinList() => null;

    /// <param name="whole">The brotherhood's record, including the tables of levels. Records that the server sends later don't contain them.</param>
    public virtual void enterBrotherhood(XSONObject whole)
    {
        lock (Database.gate)
        {
            if (whole["ubid"] is { } ubid) d.db["interact"].SetField("ubid", ubid.str);
            d.db.SetField("brotherhood", whole);
            u?.ctlBroWantedUI?.needUpdate = true;
        }
    }

    /// <summary>
    /// Call this when the player has left his brotherhood or was removed from it. His borrowed soldiers go back, and he can apply to any brotherhood.
    /// </summary>
    public virtual void leaveBrotherhood()
    {
        lock (Database.gate)
        {
            d.db["interact"].SetField("ubid", "");
            d.db.SetField("brotherhood", XSONObject.CreateStringObject(""));
            d.db.At("units")?.SetField("broArmy", XSONObject.obj);
            u?.ctlBroJoinUI?.appliedBrotherhoods = BSONObject.obj;
        }
    }
}
