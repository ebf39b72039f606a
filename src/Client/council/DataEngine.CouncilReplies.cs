namespace Quorvel.Client;

/// <summary>Whoever gives the council something or decides in it gets its new record.</summary>
public partial class DataEngine
{
    public virtual void donateCivToCouncilCallback(BSONObject reply) => takeCouncils(reply, "donateCivToCouncil");
    public virtual void payRespectToCouncilCallback(BSONObject reply) => takeCouncils(reply, "payRespectToCouncil");
    public virtual void councilActivatePolicyCallback(BSONObject reply) => takeCouncils(reply, nameof(councilActivatePolicyCallback));

    private void takeCouncils(BSONObject reply, string deed)
    {
        var councils = succeeded(reply) ? reply["councils"] : null;
        if (councils is { IsObject: true }) d.db.SetField("councils", councils.ToXSONObject());
        if (allowDebug) xDebug.Log(deed + (councils is null ? " 失败" : " councils 替换完成"));
    }
}
