using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>What the player sees and reads about a kind of battle.</summary>
public partial class BattleKind
{
    /// <summary>What the battle's screen shows; null leaves the screen as it was.</summary>
    public virtual BattleLook look => null;

    /// <summary>The first part of the keys of the texts about attacks, such as "ArenaAtk" in "ArenaAtkWon" and "ArenaAtkDefeated".</summary>
    public virtual string attackLine => null;

    /// <summary>The same for the texts about attacks on the player.</summary>
    public virtual string defenseLine => null;

    /// <summary>The key of the text that replaces "won" or "lost" in the report of an attack on the player; null for kinds that keep these words.</summary>
    public virtual string defenseTitle => null;

    /// <summary>The screen that opens when the player closes the battle's screen without a fight; null for the city.</summary>
    public virtual SceneObject home => null;

    /// <summary>Shows what an attack costs. Only called for kinds whose price is <see cref="BattlePrice.Own"/>.</summary>
    public virtual void showPrice(Image icon, Text number, Image check, SceneObject button) { }

    public virtual string getDefenderName(string name) => u.getTypedText(name);

    /// <summary>The message that the player has won the battle.</summary>
    public virtual string tellVictory(XSONObject report) => tell("WIN", report);

    /// <summary>The message that the player has lost the battle. It lists loot, too, because even a beaten army may bring some home.</summary>
    public string tellDefeat(XSONObject report) => tell("LOST", report) + "\n" + u.getMissedStarText(report);

    /// <summary>The battle's result and the loot, without a "+0" for what didn't fit into full stores.</summary>
    private string tell(string end, XSONObject report)
    {
        var gains = hasLoot ? u.getGainsText(("money", report.Long("oppLootMoneyWithReward")), ("material", report.Long("oppLootMaterialWithReward"))) : "";
        return i.lng.getText(end) + (gains == "" ? "" : ": " + gains);
    }
}

/// <summary>The parts of the battle's screen that a kind uses.</summary>
/// <param name="Title">The key of the text in the screen's heading.</param>
public sealed record BattleLook(string Title)
{
    /// <summary>Which of the screen's parts describes the opponent.</summary>
    public OpponentLook Opponent { get; init; }

    public BattlePrice Price { get; init; }

    /// <summary>Whether the screen has a button that searches for another opponent.</summary>
    public bool Search { get; init; }

    /// <summary>Whether the screen shows the highest honor that the barracks allow.</summary>
    public bool HonorLimit { get; init; }

    /// <summary>Whether the heading is red, for revenge.</summary>
    public bool Angry { get; init; }

    /// <summary>Whether the screen says that no stamina is needed.</summary>
    public bool FreeNotice { get; init; }

    /// <summary>Whether the screen says how much the council's bonus strengthens the army.</summary>
    public bool Council { get; init; }
}

public enum OpponentLook { None, Player, Campaign, Brotherhood }

/// <summary>What an attack costs. It decides which buttons the screen shows.</summary>
public enum BattlePrice { None, Free, Stamina, Own }
