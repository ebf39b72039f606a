namespace Quorvel.Client;

/// <summary>What it costs to enter an arena of the given type, and whether the player can pay it.</summary>
public readonly struct ArenaTerms
{
    /// <summary>The price. The player pays "resource" twice: once in money and once in material.</summary>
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

    /// <summary>The price as a list of amounts by name, the form in which it is sent to the server.</summary>
    public XSONObject price => XSONObject.obj.With(
        ("resource", XSONObject.obj.With(("money", resource), ("material", resource), ("civilizationRes", civilizationRes))), ("honor", honor));
}
