using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>The player's rank in the arena, now and after a victory. Shown before he attacks an opponent there.</summary>
public class ArenaStake : LiveView
{
    [Scene] public SceneObject stake;
    [Scene] public Text now, won;
    [Scene] public ReasonSign attackReason;

    public override void updateUI()
    {
        var opponent = u.ctlBattleUI.mode == "arena" ? i.arenaMatchData.At("matchData", u.ctlBattleUI.oppID) : null;
        var price = i.getArenaAttackCost();
        // Having exactly the price isn't enough: the player must have more.
        attackReason.SayLack(price.Text("type"), opponent is null ? 0 : price.Long("cost") + 1);
        stake.Active = opponent.Int("arenaRank") > 0;
        if (stake.Active) (now.Value, won.Value) = (u.getNumberText(i.arenaMatchData.Long("arenaRank")), u.getNumberText(opponent.Long("arenaRank")));
    }
}
