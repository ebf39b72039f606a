using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>What battles cost, and when the next one can be fought.</summary>
public partial class UIEngine
{
    public virtual bool isMatchBattling() => i.d.db.Flag("battles", "matchBattling");

    /// <summary>Whether the player's army is in a battle, or about to set out for one.</summary>
    internal bool isFighting => isMatchBattling() || !canBattle;

    [Obsolete("Always returns the same value: kept as part of the public interface.")] public virtual bool isBroBattling() => false;
    [Obsolete("Always returns the same value: kept as part of the public interface.")] public virtual bool isCityBattling() => false;

    public virtual string getAttackStaminaText() => getNumberText(i.getPvPStaminaCost());
    public virtual Sprite getAttackStaminaChecksign() => checkSign(i.isAttackStaminaEnough());
    public virtual string getMatchTSText() => getNumberText(i.getMatchTS());
    public virtual Sprite getMatchTSChecksign() => checkSign(i.isMatchTSEnough());

    public virtual string getStaminaInfo() =>
        $"{stamina}/{i.getStaminaMax()}  (+1/{i.d.db.Int("gameSettings", "pvpControl", "staminaRecMin")}{text("Min")})";

    /// <summary>Says in words how fast stamina comes back: "+1/2 min" could be read as half a minute.</summary>
    public void showStamina(Text label)
    {
        var minutes = i.d.db.Int("gameSettings", "pvpControl", "staminaRecMin");
        label.Value = getStaminaInfo();
        label.Instead = $"{stamina}/{i.getStaminaMax()}  ({text(minutes == 1 ? "StaminaEachMinute" : "StaminaBack").Replace("[1]", $"{minutes}")})";
    }

    public virtual float getStaminaPercent() => share(stamina, i.getStaminaMax());

    public virtual string getShieldAvaiableCountdown() =>
        i.getShieldAvaiableCountdown() is > 0 and var left ? getCountdownText(left) : "";

    private int stamina => i.d.db.Int("playerInfo", "pvpData", "currentStamina");
}
