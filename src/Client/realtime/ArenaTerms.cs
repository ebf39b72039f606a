namespace Quorvel.Client;

/// <summary>What it takes to enter an arena of a type, and whether the player has it.</summary>
public readonly struct ArenaTerms
{
    /// <summary>"resource" is needed in money and as much again in material; in civilization resources a tenth of it.</summary>
    public readonly long honor, resource, civilizationRes;

    public readonly bool hasHonor, hasMoney, hasMaterial, hasCivilizationRes;

    public ArenaTerms(DataEngine i, string type)
    {
        var (control, level) = (i.d.db.At("gameSettings", "RTSControl"), "barrack" + i.d.db.Int("buildings", "barrackLv"));
        if (control.Flag(type + "NeedHonor")) honor = control.Int(level + "Honor");
        if (control.Flag(type + "NeedResource")) resource = control.Long(level + "Req");
        civilizationRes = resource / 10;
        hasHonor = i.getPlayerHonor() >= honor;
        hasMoney = i.held("money") >= resource;
        hasMaterial = i.held("material") >= resource;
        hasCivilizationRes = i.held("civilizationRes") >= civilizationRes;
    }

    public bool isFree => honor == 0 && resource == 0;
    public bool isMet => hasHonor && hasMoney && hasMaterial && hasCivilizationRes;

    /// <summary>The price as a sync record names it.</summary>
    public XSONObject price => XSONObject.obj.With(
        ("resource", XSONObject.obj.With(("money", resource), ("material", resource), ("civilizationRes", civilizationRes))), ("honor", honor));
}
