namespace Quorvel.Client;

/// <summary>How it is fought and what is at stake. The server's battles ask this, too: there are no screens there, and no link.</summary>
public partial class BattleKind
{
    /// <summary>Money, goods, scrolls and items can be won.</summary>
    public virtual bool hasLoot => true;

    /// <summary>Both sides win or lose honor.</summary>
    public virtual bool hasHonor => true;

    /// <summary>An attacked player loses soldiers, and part of what he has.</summary>
    public virtual bool hurts => false;
    public virtual bool robs => false;

    /// <summary>The opponent's soldiers know strategies and magic.</summary>
    public virtual bool isOppTrained => true;

    /// <summary>Its report is stored, and takes effect in its time.</summary>
    public virtual bool isReported => true;

    /// <summary>The setting of the percentage that an attacker loses at least.</summary>
    public virtual string leastLoss => "extraRoundMin";

    public virtual float expFactor => 1;

    /// <summary>How many more scrolls and items each victory brings.</summary>
    public virtual int moreFinds => 0;

    /// <summary>What a number of stars would bring: nothing when the opponent is gone.</summary>
    public virtual XSONObject getLoot(BattleLoot loot, string id) => hasLoot ? null : BattleLoot.None;

    // What a report tells of this kind alone, in the three places where it does. The order of its fields is fixed.
    public virtual void addPlace(XSONObject report, XSONObject defender) { }
    public virtual void addRevenge(XSONObject report, XSONObject defender) => report.AddField("canRevenge", false);
    public virtual void addSides(XSONObject report) { }

    /// <summary>The opponent, as the report shows him.</summary>
    public virtual XSONObject getFace(XSONObject defender) => defender["playerInfo"];
}
