using Quorvel.Client;
using Quorvel.Engine;

namespace Quorvel.Tests;

/// <summary>The day's other battles: the arena, and the expedition with an army of its own.</summary>
public sealed partial class Newcomer
{
    private bool IsOpen(string theme) => !isCounted && Level("palace") >= db.Int("gameSettings", "pvpControl", theme + "UnlockPalaceLv");

    /// <summary>How many stand below him on the arena's list.</summary>
    public int ArenaPlaces => game.arenaMatchData is { } list ? arenaPlaces = list.Int("arenaSize") - list.Int("arenaRank") : arenaPlaces;

    private int arenaPlaces;

    /// <summary>The best placed in the arena whom he can beat, as long as that costs no gems.</summary>
    private string Challenge()
    {
        if (!IsOpen("arena") || !CanFight) return null;
        var (army, price) = (game.getCurrentUnitTotalValue(), game.getArenaAttackCost());
        if (price.Text("type") != "timeSand" || !game.isArenaAttackResEnough(price) || army <= 1.2 * tooSmall["arena"]) return null;
        LookAtArena();
        var opponents = game.arenaMatchData.At("matchData");
        var best = opponents?.keys.Where(id => game.calcArmyValue(opponents[id]) < 0.85 * army).MinBy(id => opponents.Int(id, "arenaRank"));
        if (best is null)
        {
            tooSmall["arena"] = army;
            client.UI.unsetPopupUI();
            return null;
        }
        var place = game.arenaMatchData.Int("arenaRank");
        client.UI.ctlArenaMatchUI.targetItemList.Find(row => row.targetUUID == best).openAttackUI();
        client.UI.ctlBattleUI.OnAttackPointerDown();
        client.Advance(BattleTime, Clock.LongestAdvance);
        tooSmall["arena"] = 0;
        return $"challenges: place {place} to {game.arenaMatchData.Int("arenaRank")}, army {game.getCurrentUnitTotalValue() - army:+0;-0}";
    }

    private void LookAtArena()
    {
        client.UI.setPopupUI(client.UI.arenaUI, "");
        client.Until(() => game.arenaMatchData is not null && game.isOppCacheValid("arena", "") && !client.UI.ctlArenaMatchUI.pullingData, 30);
        client.Advance(0.1);
    }

    /// <summary>His place pays every eight hours, and he turns the coins into gems.</summary>
    private string ClaimArena()
    {
        if (!IsOpen("arena") || !Fights || !game.isArenaRewardsReady()) return null;
        LookAtArena();
        game.getArenaRewards();
        Count();
        client.UI.ctlRewardUI.close();
        client.UI.unsetPopupUI();
        while (game.buyPackage("arena", "gemPkg")) { }
        return "the arena's reward";
    }

    /// <summary>Once a day, with what money is left before he goes or has no room: an army as large as his camps, or what part of it he can pay.</summary>
    private string Explore()
    {
        if (!IsOpen("expedition") || !CanFight || end - Minute > 4 && !IsFull("money") || !game.isExpeditionAvailable() || Stock("money") < player.Long("money", "maxPoints") / 2) return null;
        var (order, count) = Order(game.getMaxPopulation(), Stock("money") * 9 / 10);
        if (count < game.getMaxPopulation() / 20) return null;
        var cost = XSONObject.obj;
        game.getExpeditionTrainCost(order, cost);
        if (!game.expeditionTrain(cost)) return null;
        game.getExpeditionMatch();
        client.Until(() => client.Shows("expeditionUI"), 30);
        var screen = client.UI.expeditionUI.Get<CtlExpeditionUI>();
        screen.startBattle();
        while (!game.isExpeditionOver()) client.Advance(5, Clock.LongestAdvance);
        var won = Enumerable.Range(0, game.getExpeditionFights()).Count(game.claimExpeditionChest);
        client.UI.ctlRewardUI.close();
        screen.confirmQuit();
        return $"explores: {won} chests, with {count} soldiers of {game.getMaxPopulation()}";
    }
}
