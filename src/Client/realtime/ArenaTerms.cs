namespace Quorvel.Client;

/// <summary>What entering an arena of a type takes, and whether the player has it.</summary>
public readonly struct ArenaTerms
{
    /// <summary>"resource" is the money, and as much material; of civilization resources a tenth.</summary>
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

    /// <summary>In the words of a sync record.</summary>
    public XSONObject price => XSONObject.obj.With(
        ("resource", XSONObject.obj.With(("money", resource), ("material", resource), ("civilizationRes", civilizationRes))), ("honor", honor));
}
