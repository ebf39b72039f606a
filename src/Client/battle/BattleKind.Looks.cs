using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>What the player sees and reads of it.</summary>
public partial class BattleKind
{
    /// <summary>What the battle's screen shows; without it, the screen stays as it was.</summary>
    public virtual BattleLook look => null;

    /// <summary>The texts that tell its attacks and its defences: "ArenaAtk" stands for "ArenaAtkWon" and "ArenaAtkDefeated".</summary>
    public virtual string attackLine => null;
    public virtual string defenseLine => null;

    /// <summary>What an attack on the player is called instead of won or lost.</summary>
    public virtual string defenseTitle => null;

    /// <summary>Where the player comes back to from its opponent; else he comes to the city.</summary>
    public virtual SceneObject home => null;

    /// <summary>Shows what an attack takes, where the kind has a price of its own.</summary>
    public virtual void showPrice(Image icon, Text number, Image check, SceneObject button) { }

    public virtual string getDefenderName(string name) => u.getTypedText(name);

    /// <summary>The first word on a victory.</summary>
    public virtual string tellVictory(XSONObject report) => tell("WIN", report);

    /// <summary>Even a beaten army may bring something home.</summary>
    public string tellDefeat(XSONObject report) => tell("LOST", report) + "\n" + u.getMissedStarText(report);

    /// <summary>What full stores have kept out isn't told as "+0".</summary>
    private string tell(string end, XSONObject report)
    {
        var gains = hasLoot ? u.getGainsText(("money", report.Long("oppLootMoneyWithReward")), ("material", report.Long("oppLootMaterialWithReward"))) : "";
        return i.lng.getText(end) + (gains == "" ? "" : ": " + gains);
    }
}

/// <summary>The parts of the battle's screen that a kind uses.</summary>
/// <param name="Title">The key of its heading.</param>
public sealed record BattleLook(string Title)
{
    /// <summary>What it says about the opponent.</summary>
    public OpponentLook Opponent { get; init; }

    public BattlePrice Price { get; init; }

    /// <summary>Somebody else can be looked for.</summary>
    public bool Search { get; init; }

    /// <summary>It says how much honor the barrack lets the player win.</summary>
    public bool HonorLimit { get; init; }

    /// <summary>The heading is red, for revenge.</summary>
    public bool Angry { get; init; }

    /// <summary>It says that no stamina is needed.</summary>
    public bool FreeNotice { get; init; }

    /// <summary>It tells what the council's war adds.</summary>
    public bool Council { get; init; }
}

public enum OpponentLook { None, Player, Campaign, Brotherhood }

/// <summary>What an attack takes: the buttons differ.</summary>
public enum BattlePrice { None, Free, Stamina, Own }
