using Quorvel.Client;
using Quorvel.Engine;

namespace Quorvel.Tests;

/// <summary>How the newcomer fights in the arena, on expeditions (for which he trains a separate army), and in the war over the world's cities.</summary>
public sealed partial class Newcomer
{
    private bool IsOpen(string theme) => !isCounted && Level("palace") >= db.Int("gameSettings", "pvpControl", theme + "UnlockPalaceLv");

    /// <summary>How many players are below him on the arena's list.</summary>
    public int ArenaPlaces => game.arenaMatchData is { } list ? arenaPlaces = list.Int("arenaSize") - list.Int("arenaRank") : arenaPlaces;

    private int arenaPlaces;

    /// <summary>Challenges the highest-placed player in the arena whom he can beat, as long as attacks cost no gems.</summary>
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

    /// <summary>Takes the coins that his place in the arena earns every eight hours, and turns them into gems.</summary>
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

    /// <summary>Whether he is still saving for his first expedition. While he is, he trains no soldiers for other battles.</summary>
    private bool IsSavingForExpedition => IsOpen("expedition") && CanFight && IsNew("explores") && game.isExpeditionAvailable();

    /// <summary>
    /// Goes on an expedition once a day. Before the first one, he waits until his treasuries are full or he is about to quit the game. Before later ones,
    /// he waits until they are half full. For each, he trains as many soldiers as his camps can hold, or as many as he can pay for.
    /// </summary>
    private string Explore()
    {
        if (!IsOpen("expedition") || !CanFight || !game.isExpeditionAvailable()) return null;
        var isNew = IsNew("explores");
        if (!isNew && end - Minute > 4 && !IsFull("money") || !isNew && Stock("money") < player.Long("money", "maxPoints") / 2) return null;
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

    /// <summary>The cities that he holds.</summary>
    public IEnumerable<string> Cities => db.At("citiesCache", "occupied")?.list.Select(static city => city.str) ?? [];

    /// <summary>The cities to which he has sent an army, each with the time at which it had opened for attacks.</summary>
    private readonly HashSet<(string City, long Opened)> visited = [];

    /// <summary>
    /// Attacks a nearby city whose garrison he can beat. He chooses the one with the most stars, but attacks it only once each time it opens for attacks.
    /// If one of his own cities is attacked, he sends help there instead.
    /// </summary>
    private string Conquer()
    {
        if (!IsOpen("ww") || Brotherhood is null || !CanFight || game.cityXSON.Count == 0) return null;
        // Half of his soldiers stay, because he also needs some for other battles.
        var strength = skill * game.getCurrentUnitTotalValue() / 2;
        var best = Cities.Where(city => game.cityXSON.At(city, "battleScore") is { Count: > 0 }).Concat(db.At("citiesCache", "nearby", game.getLocationKey())?.list.Select(static city => city.str)
                .Where(city => !game.isCityOwner(city) && GarrisonOf(city) < 0.7 * strength).OrderByDescending(city => game.cityData.Int(city, "st")).ThenBy(game.getCityDeployTS) ?? Enumerable.Empty<string>())
            .FirstOrDefault(city => !visited.Contains((city, Opened(city))) && game.isCityDeployable(city, game.cityData.Int(city, "st")));
        if (best is null) return null;
        visited.Add((best, Opened(best)));
        var (army, sand, defends) = (game.getCurrentUnitTotalValue(), game.getCityDeployTS(best), game.isCityOwner(best));
        if (!game.March(best, type => db.Long("units", type, "own") / 2)) return null;
        return $"marches {(defends ? "to defend" : "to")} {game.cityData.Text(best, "na")}: {game.cityData.Int(best, "st")} stars, garrison {GarrisonOf(best)}, army {army}, {sand} sand";
    }

    private long Opened(string city) => game.cityXSON.Long(city, "pu2");

    /// <summary>What the garrison would cost to train.</summary>
    private long GarrisonOf(string city)
    {
        var units = db.At("gameSettings", "worldWarSettings", $"cityStar{game.cityData.Int(city, "st")}Defense", "units");
        return Names.Units.Sum(type =>
        {
            var phases = Names.PhasesOf(type)[..Math.Min(units.Int(type, "unitPhase"), Names.PhasesOf(type).Length)].ToArray();
            return units.Long(type, "own") * SoldierPrice.Of(phases.Sum(name => db.Int("Units", name, "atk")), phases.Sum(name => db.Int("Units", name, "health")));
        });
    }
}
