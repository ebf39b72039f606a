using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>What the player sees and reads of a kind of battle.</summary>
public partial class BattleKind
{
    /// <summary>What the battle's screen shows; null leaves the screen as it was.</summary>
    public virtual BattleLook look => null;

    /// <summary>The texts that report its attacks and its defenses: "ArenaAtk" stands for "ArenaAtkWon" and "ArenaAtkDefeated".</summary>
    public virtual string attackLine => null;
    public virtual string defenseLine => null;

    /// <summary>The title of an attack on the player, in place of won or lost.</summary>
    public virtual string defenseTitle => null;

    /// <summary>Where the player returns to when he leaves the opponent; null for the city.</summary>
    public virtual SceneObject home => null;

    /// <summary>Shows what an attack costs, where the kind has a price of its own.</summary>
    public virtual void showPrice(Image icon, Text number, Image check, SceneObject button) { }

    public virtual string getDefenderName(string name) => u.getTypedText(name);

    /// <summary>What the player first reads about a victory.</summary>
    public virtual string tellVictory(XSONObject report) => tell("WIN", report);

    /// <summary>Even a beaten army may bring something home.</summary>
    public string tellDefeat(XSONObject report) => tell("LOST", report) + "\n" + u.getMissedStarText(report);

    /// <summary>Loot that found no room in full stores isn't listed as "+0".</summary>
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

    /// <summary>The player can look for somebody else.</summary>
    public bool Search { get; init; }

    /// <summary>It says how much honor the barracks let the player win.</summary>
    public bool HonorLimit { get; init; }

    /// <summary>The heading is red, for revenge.</summary>
    public bool Angry { get; init; }

    /// <summary>It says that no stamina is needed.</summary>
    public bool FreeNotice { get; init; }

    /// <summary>It says what the council's war adds.</summary>
    public bool Council { get; init; }
}

public enum OpponentLook { None, Player, Campaign, Brotherhood }

/// <summary>What an attack costs: the buttons differ.</summary>
public enum BattlePrice { None, Free, Stamina, Own }
