using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>Shown next to an opponent in the arena: the player's place now, and after a victory.</summary>
public class ArenaStake : LiveView
{
    [Scene] public SceneObject stake;
    [Scene] public Text now, won;
    [Scene] public ReasonSign attackReason;

    public override void updateUI()
    {
        var opponent = u.ctlBattleUI.mode == "arena" ? i.arenaMatchData.At("matchData", u.ctlBattleUI.oppID) : null;
        var price = i.getArenaAttackCost();
        // The player must have more than the price, not just as much.
        attackReason.SayLack(price.Text("type"), opponent is null ? 0 : price.Long("cost") + 1);
        stake.Active = opponent.Int("arenaRank") > 0;
        if (stake.Active) (now.Value, won.Value) = (u.getNumberText(i.arenaMatchData.Long("arenaRank")), u.getNumberText(opponent.Long("arenaRank")));
    }
}
