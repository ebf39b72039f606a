namespace Quorvel.Client;

/// <summary>How a battle is fought and what is at stake. The server uses these rules, too, so they must work without screens and without a link.</summary>
public partial class BattleKind
{
    /// <summary>Whether money, goods, scrolls and items can be won.</summary>
    public virtual bool hasLoot => true;

    /// <summary>Whether both sides win or lose honor.</summary>
    public virtual bool hasHonor => true;

    /// <summary>Whether an attacked player loses soldiers of his own.</summary>
    public virtual bool hurts => false;

    /// <summary>Whether an attacked player loses a part of his resources, and soldiers whom he has borrowed.</summary>
    public virtual bool robs => false;

    /// <summary>Whether the opponent's strategies and magic count, too, and not only the attacker's.</summary>
    public virtual bool isOppTrained => true;

    /// <summary>Whether the battle's report is stored, and takes effect when the battle's time is over.</summary>
    public virtual bool isReported => true;

    /// <summary>A battle gets extra rounds until the attacker has lost a certain percentage of his army. This names the setting with that percentage.</summary>
    public virtual string leastLoss => "extraRoundMin";

    public virtual float expFactor => 1;

    /// <summary>How many extra scrolls and items each victory brings.</summary>
    public virtual int moreFinds => 0;

    /// <summary>What the player can win from this opponent, or null if the opponent is no longer on offer. Kinds of battles with loot override this.</summary>
    public virtual XSONObject getLoot(BattleLoot loot, string id) => hasLoot ? null : BattleLoot.None;

    // These methods add the report's fields that depend on the kind of battle. Each is called at a different point while the report is being written.
    public virtual void addPlace(XSONObject report, XSONObject defender) { }
    public virtual void addRevenge(XSONObject report, XSONObject defender) => report.AddField("canRevenge", false);
    public virtual void addSides(XSONObject report) { }

    /// <summary>The opponent, as the report shows him.</summary>
    public virtual XSONObject getFace(XSONObject defender) => defender["playerInfo"];
}
