namespace Quorvel.Client;

/// <summary>
/// The server's answers about the brotherhood. Many of them need no work, because this device changed its copy of the record before it sent
/// the command.
/// </summary>
public partial class DataEngine
{
    private static readonly string[] brotherhoodTables = ["BrotherhoodLv", "Barrack", "Units"];

    /// <summary>
    /// Replaces the brotherhood's record with the server's, but keeps the <see cref="brotherhoodTables"/> of the old one. The
    /// server's record is ignored when the player is no longer a member. It is also ignored while one of his own commands is
    /// unanswered, because it may not contain what that command changes. The server sends it again afterwards.
    /// </summary>
    public virtual void replaceBroData(XSONObject newBroData)
    {
        lock (Database.gate)
        {
            if (newBroData is null || brotherhood is not { } known || r.isBrotherhoodWaiting) return;
            if (newBroData.HasField("ubid") && newBroData.Text("ubid") != getUBID()) return;
            foreach (var name in brotherhoodTables) newBroData.SetField(name, known.HandOver(name));
            d.db.SetField("brotherhood", newBroData);
            u?.ctlBroWantedUI?.needUpdate = true;
            if (allowDebug) xDebug.Log($"brotherhood 数据替换完成 :{newBroData.ToLogString()}");
        }
    }

    public virtual void brotherhoodTrainCallback(BSONObject reply) => takeBroData(reply, nameof(brotherhoodTrainCallback) + " success!");

    public virtual void brotherhoodRandomMatchingCallback(BSONObject reply)
    {
        broRematching = false;
        if (!succeeded(reply)) xDebug.Log("服务器匹配盟战对手 失败");
        takeBroData(reply, "服务器正在匹配盟战对手——+");
    }

    public virtual void brotherhoodBarrackUpgradeCallback(BSONObject reply)
    {
        u.waiting = false;
        if (succeeded(reply)) u.toast(lng.getText("BroBarrackUpgraded"), "green");
    }

    /// <summary>Tells the officer that the applicant had joined another brotherhood before he accepted him.</summary>
    public virtual void missApplicantCallback(BSONObject reply)
    {
        u.toast(lng.getText("BroApplicantTaken"), "red");
        tellSoon();
    }

    public virtual void promoteOfficerCallback(BSONObject reply) { }
    public virtual void demoteOfficerCallback(BSONObject reply) { }
    public virtual void kickMemberCallback(BSONObject reply) { }
    public virtual void brotherhoodActivateScrollCallback(BSONObject reply) { }
    public virtual void brotherhoodSellItemCallback(BSONObject reply) { }
    public virtual void brotherhoodUpgradeBuffCallback(BSONObject reply) { }
    public virtual void brotherhoodAnnounceCallback(BSONObject reply) { }

    public virtual void quitBrotherhoodCallback(BSONObject reply)
    {
        if (allowDebug) xDebug.Log("quitBrotherhoodCallback called");
        u.waiting = false;
        if (!succeeded(reply))
        {
            showTooLate(reply);
            return;
        }
        u.ctlBroManageUI?.closePopupUI();
        u.unsetPopupUI();
        leaveBrotherhood();
        u.toast(lng.getText("BroQuitDone"), "green");
    }

    public virtual void brotherhoodGetListCallback(BSONObject reply)
    {
        xDebug.Log("获得联盟list " + (succeeded(reply) ? "成功" : "失败"));
        showBrotherhoods(reply);
    }

    public virtual void brotherhoodSearchCallback(BSONObject reply)
    {
        xDebug.Log("搜索联盟 " + (succeeded(reply) ? "成功" : "失败"));
        if (succeeded(reply) && reply["brotherhoodData"] is not { Count: > 0 }) u.toast(lng.getText("BroNotFound"), "red");
        showBrotherhoods(reply);
    }

    /// <summary>
    /// When an application is refused, the list of brotherhoods on the screen is out of date: the last place may have been
    /// taken, or the brotherhood may have broken up. So a new list is fetched.
    /// </summary>
    public virtual void applyBrotherhoodCallback(BSONObject reply)
    {
        if (succeeded(reply))
        {
            // Computer presidents accept the player at once. The reply to the next heartbeat then contains the brotherhood's record.
            if (!reply.Flag("joined")) u.toast(lng.getText("BroApplicationSent"), "green");
            sync.hurry();
            return;
        }
        showTooLate(reply);
        u.ctlBroJoinUI?.withdraw();
    }

    private void showBrotherhoods(BSONObject reply)
    {
        u.waiting = false;
        u.ctlBroJoinUI?.manualUpdate(succeeded(reply) ? reply["brotherhoodData"] : null);
        if (!succeeded(reply)) showErrorInfo(reply, "TryLater");
    }

    private void takeBroData(BSONObject reply, string note)
    {
        if (!succeeded(reply)) return;
        xDebug.Log(note);
        replaceBroData(reply["brotherhood"]?.ToXSONObject());
    }
}
