namespace Quorvel.Client;

/// <summary>Handles the server's answers after the player has made a donation or activated a policy. They contain the council's new record.</summary>
public partial class DataEngine
{
    public virtual void donateCivToCouncilCallback(BSONObject reply)
    {
        takeCouncils(reply, "donateCivToCouncil");
        if (succeeded(reply)) u.toast(lng.getText("SCDonated"), "green");
        else u.toast(lng.getText("SCDonateRefused"), "red");
    }

    public virtual void councilActivatePolicyCallback(BSONObject reply) => takeCouncils(reply, nameof(councilActivatePolicyCallback));

    /// <summary>
    /// Puts a policy into force. Only the council's president may do this. His device shows the policy as in force at once, even before the server
    /// has answered with the council's new record.
    /// </summary>
    /// <param name="time">How many milliseconds a mission runs. It is ignored for policies that need respect, which last until the next election.</param>
    internal void activateCouncilPolicy(int index, long time)
    {
        var record = policy(index);
        record.SetField("status", 1);
        if (getCouncilPolicyRequireType(index) != 1)
        {
            record.Set(("funcStart", d.serverTime), ("funcEnd", d.serverTime + time));
            if (isMission(index)) record.Set(("funcNum", record.Long("funcNum") + 1), (Asked, true));
        }
        r.councilActivatePolicy(Row.Of(("policyID", policyKeys[index])));
    }

    private void takeCouncils(BSONObject reply, string deed)
    {
        var councils = succeeded(reply) ? reply["councils"] : null;
        if (councils is { IsObject: true }) d.db.SetField("councils", councils.ToXSONObject());
        if (allowDebug) xDebug.Log(deed + (councils is null ? " 失败" : " councils 替换完成"));
    }
}
