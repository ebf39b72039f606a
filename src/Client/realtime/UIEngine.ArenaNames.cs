namespace Quorvel.Client;

/// <summary>The names of arenas, and the signs next to them.</summary>
public partial class UIEngine
{
    /// <summary>An arena's name, which players never see: <see cref="getArenaTitle"/> is drawn in its place. Null if the arena's type is unknown.</summary>
    public virtual string getArenaName(XSONObject arena)
    {
        var (kind, of) = arena.Text("arenaType") switch
        {
            "World" => ("World", ""),
            "Nation" => ("Nation", text(arena.Text("nationAB"))),
            "NationWar" => ("NationWar", text(sidesOf(arena)[0]) + " vs " + text(sidesOf(arena)[1])),
            "Match" => ("BtnMatch", ""),
            "BroWar" => ("NationWar", getTypedText(arena.Text("bro1Info", "brotherhoodName")) + " vs " + getTypedText(arena.Text("bro2Info", "brotherhoodName"))),
            _ => (null, ""),
        };
        return kind is null ? null : text(kind) + " " + text("Arena") + (of == "" ? "" : $" ({of})");
    }

    /// <summary>The name of an arena as players see it.</summary>
    public virtual string getArenaTitle(XSONObject arena) => arena.Text("arenaType") switch
    {
        "World" => text("BattleForWorld"),
        "Nation" => text("BattleForNation"),
        "Match" => text("QuickWar"),
        "NationWar" => text(sidesOf(arena)[0]) + " – " + text(sidesOf(arena)[1]),
        "BroWar" => getTypedText(arena.Text("bro1Info", "brotherhoodName")) + " – " + getTypedText(arena.Text("bro2Info", "brotherhoodName")),
        _ => text("BattleMap"),
    };

    /// <summary>The names of an arena's sprites: one sign, or a sign for each of two sides.</summary>
    public virtual (string Sign, string Against) getArenaSigns(XSONObject arena) => arena.Text("arenaType") switch
    {
        "World" => ("WorldRTS", null),
        "Nation" => (arena.Text("nationAB"), null),
        "NationWar" => (sidesOf(arena)[0], sidesOf(arena)[1]),
        "BroWar" => (arena.Text("bro1Info", "brotherhoodIcon"), arena.Text("bro2Info", "brotherhoodIcon")),
        _ => ("quorvel", null),
    };

    private static string[] sidesOf(XSONObject arena) => arena.Text("unionKey").Split(':') is { Length: 2 } sides ? sides : ["", ""];
}
