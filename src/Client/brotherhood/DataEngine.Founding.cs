using System.Collections;

namespace Quorvel.Client;

/// <summary>Ways into a brotherhood, and out of it.</summary>
public partial class DataEngine
{
    private bool founding;

    /// <summary>The price of the brotherhood that was asked for last. The server takes it too, under this key.</summary>
    private string foundingKey;

    public virtual int getBrotherhoodCreatePrice() => d.db.Int("gameSettings", "brotherhoodPirce");

    public virtual void createBrotherhood(string brotherhoodName, string brotherhoodIcon, string brotherhoodNation, string brotherhoodDesc)
    {
        if (!r.isQueued(nameof(r.brotherhoodCreate))) foundingKey = Guid.NewGuid().ToString();
        r.brotherhoodCreate(Row.Of(
            ("brotherhoodName", brotherhoodName), ("brotherhoodIcon", brotherhoodIcon), ("brotherhoodNation", brotherhoodNation),
            ("brotherhoodDesc", brotherhoodDesc), ("syncKey", foundingKey)));
        if (!founding) Run(checkBrotherhoodCreateResult());
    }

    /// <summary>Waits for the answer about the new brotherhood. Only what was founded is paid.</summary>
    public virtual IEnumerator checkBrotherhoodCreateResult()
    {
        founding = true;
        while (r.broCreaetResult is null) yield return null;
        founding = false;
        var reply = r.broCreaetResult;
        r.broCreaetResult = null;
        u.waiting = false;
        if (succeeded(reply))
        {
            payFounding();
            enterBrotherhood(reply["brotherhoodData"].ToXSONObject());
            u.toast(lng.getText("BroCreated"), "green");
        }
        else if (reply["failReason"]?.str == "usernameTaken") u.toast(lng.getText("BroNameTaken"), "red");
        else showErrorInfo(reply, "BroNameTaken");
    }

    /// <summary>Once: a heartbeat may have been faster.</summary>
    private void payFounding()
    {
        lock (Database.gate)
        {
            if (ramSynckeys.HasField(foundingKey) || player["syncKeys"]?.HasField(foundingKey) == true) return;
            ramSynckeys.SetField(foundingKey, d.serverTime);
            decMaterial(getBrotherhoodCreatePrice());
        }
    }

    public virtual void brotherhoodGetList()
    {
        r.brotherhoodGetList(Row.Of(("nation", getPlayerNation())));
        analysisEvent("brotherhoodGetList", "", "", 1);
    }

    public virtual XSONObject getBrotherhoodJoinList() => null;

    /// <param name="whole">The record with its tables of levels, which no later one brings.</param>
    public virtual void enterBrotherhood(XSONObject whole)
    {
        lock (Database.gate)
        {
            if (whole["ubid"] is { } ubid) d.db["interact"].SetField("ubid", ubid.str);
            d.db.SetField("brotherhood", whole);
            u?.ctlBroWantedUI?.needUpdate = true;
        }
    }

    /// <summary>The player has left, or was sent away: he can come back, and to any other. Whom he has borrowed goes home.</summary>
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
