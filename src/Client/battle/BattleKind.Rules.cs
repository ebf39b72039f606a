namespace Quorvel.Client;

/// <summary>How a battle is fought and what is at stake. The server uses these rules, too, so they must work without screens and without a link.</summary>
public partial class BattleKind
{
    /// <summary>Money, goods, scrolls and items can be won.</summary>
    public virtual bool hasLoot => true;

    /// <summary>Both sides win or lose honor.</summary>
    public virtual bool hasHonor => true;

    /// <summary>An attacked player loses soldiers. If the kind also robs, he loses a part of his resources, too.</summary>
    public virtual bool hurts => false;
    public virtual bool robs => false;

    /// <summary>The opponent's soldiers know strategies and magic.</summary>
    public virtual bool isOppTrained => true;

    /// <summary>The battle's report is stored, and takes effect when the battle's time is over.</summary>
    public virtual bool isReported => true;

    /// <summary>The name of the setting that says what percentage of his army an attacker loses at least.</summary>
    public virtual string leastLoss => "extraRoundMin";

    public virtual float expFactor => 1;

    /// <summary>How many more scrolls and items each victory brings.</summary>
    public virtual int moreFinds => 0;

    /// <summary>The loot for a number of stars; null when the opponent is gone.</summary>
    public virtual XSONObject getLoot(BattleLoot loot, string id) => hasLoot ? null : BattleLoot.None;

    // These add the fields that only reports of this kind have. There is a method for each of the three places where such fields belong.
    public virtual void addPlace(XSONObject report, XSONObject defender) { }
    public virtual void addRevenge(XSONObject report, XSONObject defender) => report.AddField("canRevenge", false);
    public virtual void addSides(XSONObject report) { }

    /// <summary>The opponent, as the report shows him.</summary>
    public virtual XSONObject getFace(XSONObject defender) => defender["playerInfo"];
}
