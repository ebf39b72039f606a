namespace Quorvel.Client;

/// <summary>What a battle costs before it begins: stamina for the attack, time sand for the search.</summary>
public partial class DataEngine
{
    /// <summary>Nothing in the game uses this price, because an attack costs stamina.</summary>
    public virtual int getAttackTS() => battleTS(palaceKey, 800);

    public virtual int getMatchTS() => battleTS(palaceKey + "Match", 150);

    public virtual bool isAttackStaminaEnough() => player.Long("pvpData", "currentStamina") >= getPvPStaminaCost();
    public virtual bool isMatchTSEnough() => held("timeSand") >= getMatchTS();

    public virtual void decMatchTS() => decTimeSand(getMatchTS());

    /// <summary>Gives back the price of a search that has found nobody.</summary>
    public virtual void returnMatchTS() => earn("timeSand", getMatchTS());

    public virtual float getBNRLValid() =>
        d.db.At("gameSettings", "constControl", $"BARRACK_{d.db.Int("buildings", "barrackLv")}_VALID") is { } valid ? valid.Int() / 1000f : 0.033f;

    private int battleTS(string name, int usual) => d.db.At("gameSettings", "battleTS", name) is { } price ? price.Int() : usual;
}
