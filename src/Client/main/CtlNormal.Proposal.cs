using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>What the guide's banner proposes to do next.</summary>
public partial class CtlNormal
{
    internal const string BattleMap = "battleMap", QuickWar = "quickWar", NextWar = "nextWar", Palace = "palaceLv", Chest = "openChest", FullTreasury = "TreasuryFull", FullWarehouse = "WarehouseFull";

    /// <summary>Everything besides quests that has a way of its own.</summary>
    internal static readonly string[] Ways = [BattleMap, QuickWar, NextWar, Palace, Chest, FullTreasury, FullWarehouse];

    private const string TrainSoldiers = "task2", GoToBattle = "task3", LookAtToday = "task5";
    private const string BuildTreasury = "task7", BuildFactory = "task8", BuildWarehouse = "task9", BuildLab = "task10";
    private const string LargerCamp = "task102", BetterBarracks = "task103", FirstCampaign = "task300", MoreAttacks = "task311";

    [Scene("waiting/battleMap")] public Unlock battleMap;

    /// <summary>The guide leads: it has a task for the player, or its first one hasn't come yet.</summary>
    internal bool isGuided => taskKey != Task.DailyReward || !guideContainer.Active;

    private bool hasHint => questKey is not (null or "" or Task.DailyReward);

    /// <summary>
    /// Five buildings in a row would be a chore: before the next one, the player does something with those that stand, as long as he can. Null for none.
    /// </summary>
    internal string interlude => taskKey switch
    {
        BuildTreasury when hasHalfArmy => open(FirstCampaign),
        BuildFactory when i.getOccupiedChestCount() > 0 && !i.d.db.Flag("playerInfo", "notice", "n40Finished") => Chest,
        BuildWarehouse => open(BetterBarracks),
        BuildLab => open(LargerCamp),
        Task.LargerPalace when hasNewSoldiers => TrainSoldiers,
        _ => null,
    };

    /// <summary>What the banner says to do.</summary>
    public string proposal
    {
        get
        {
            // A war goes on without the player.
            if (i.warLeft > 0) return QuickWar;
            if (i.nextWar is not null) return NextWar;
            // A quest passes the time until the palace is finished.
            if (isPalaceGrowing && hasHint) return fullStore ?? questKey;
            if (taskKey != Task.DailyReward || i.isDailyRewardReady()) return interlude ?? taskKey;
            if (battleMap.calls) return BattleMap;
            // Everything else grows with the palace.
            if (new QuestTerms(i, Task.LargerPalace).canBeDone) return Palace;
            if (canFillCamps) return TrainSoldiers;
            if (fullStore is { } store) return store;
            if (hasHint) return questKey;
            if (!i.hasArmy()) return TrainSoldiers;
            return canFight ? GoToBattle : LookAtToday;
        }
    }

    /// <summary>The store whose overflow is lost, both what the city earns and what the player wins, and which he can have enlarged. Null for none.</summary>
    private string fullStore => isLosing("money") ? FullTreasury : isLosing("material") ? FullWarehouse : null;

    private bool isLosing(string resource) => new StoreRoom(i, resource).free == 0 && u.getStorePrice(resource) is { } price && !QuestTerms.takesFromPalace(i, price);

    /// <summary>
    /// Half of the places for soldiers are empty, and the player can pay for all of them: with so few soldiers, quests of battles would lead to
    /// defeats.
    /// </summary>
    private bool canFillCamps => i.getMaxPopulation() - i.getCurrentPopulation() is > 0 and var beds && 2 * beds >= i.getMaxPopulation() && canPay("lightInfantry", beds);

    private bool canFight => hasHalfArmy && i.isAttackStaminaEnough() && i.isMatchTSEnough();

    private bool hasHalfArmy => 2 * i.getCurrentPopulation() >= i.getMaxPopulation();

    /// <summary>The barracks train a kind of which the player has none yet, a quarter of the places is free for them, and he can pay for one.</summary>
    private bool hasNewSoldiers
    {
        get
        {
            if (4 * i.getCurrentPopulation() > 3 * i.getMaxPopulation()) return false;
            foreach (var type in Names.Units)
                if (i.isUnitTypeUnlocked(type) && i.d.db.Int("units", type, "own") == 0 && canPay(type, 1)) return true;
            return false;
        }
    }

    private bool canPay(string type, long soldiers) =>
        i.held("money") >= soldiers * i.getCurrentUnitPriceByType(type) && i.held("timeSand") >= soldiers * i.getCurrentUnitTimeSandByType(type);

    /// <summary>That quest, if it is open and the player only has to do it.</summary>
    private string open(string quest) =>
        i.getQuest(quest) is { } record && record.Int("assigned") == 1 && record.Int("done") == 0 && new QuestTerms(i, quest).canBeDone ? quest : null;

    /// <summary>The guide waits for the palace's next level, and nothing is left to do for it.</summary>
    public bool isPalaceGrowing => taskKey == Task.LargerPalace && i.bestBuilding("Palace")?.Flag("upgrading") == true;

    private string nameOf(string proposed) => proposed switch
    {
        QuickWar => warTitle,
        FullTreasury or FullWarehouse => i.lng.getText(proposed) + "\n" + i.lng.getText("BtnEnlarge"),
        NextWar => i.nextWar.Text("arenaType") == "Match" ? i.lng.getText("NextWar") : u.getArenaTitle(i.nextWar),
        Palace => i.lng.getText("BuildingUpgrade").Replace("[1]", u.getBuildingNameByType("Palace")),
        _ => i.lng.getText(proposed + "Name"),
    };

    private string warTitle => i.lng.getText("QuickWar") + "\n" + u.getReadableCountdownText(i.warLeft);
}
