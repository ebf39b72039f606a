using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>What the guide's banner proposes to do next.</summary>
public partial class CtlNormal
{
    internal const string BattleMap = "battleMap", QuickWar = "quickWar", NextWar = "nextWar", Palace = "palaceLv", Chest = "openChest", FullTreasury = "TreasuryFull", FullWarehouse = "WarehouseFull", NoMaterial = "Material";

    /// <summary>All proposals that aren't quests.</summary>
    internal static readonly string[] Ways = [BattleMap, QuickWar, NextWar, Palace, Chest, FullTreasury, FullWarehouse, NoMaterial];

    internal const string GoToBattle = "task3";
    private const string TrainSoldiers = "task2", LookAtToday = "task5", BuildBank = "task6";
    private const string BuildTreasury = "task7", BuildFactory = "task8", BuildWarehouse = "task9", BuildLab = "task10";
    private const string LargerCamp = "task102", BetterBarracks = "task103", FirstCampaign = "task300", MoreAttacks = "task311";

    [Scene("waiting/battleMap")] public Unlock battleMap;

    /// <summary>Whether the guide still leads the player: it has a task for him, or its first task hasn't opened yet.</summary>
    internal bool isGuided => taskKey != Task.DailyReward || !guideContainer.Active;

    private bool hasHint => questKey is not (null or "" or Task.DailyReward);

    /// <summary>What the banner proposes instead of the guide's own task, or null if that comes next.</summary>
    internal string interlude => lacksMaterial(detour ?? taskKey) ? canRefill ? NoMaterial : LookAtToday : detour;

    /// <summary>
    /// Other things to do before the next building that the guide asks for, because five buildings in a row would be a chore. Null if there is none.
    /// </summary>
    private string detour => taskKey switch
    {
        TrainSoldiers or GoToBattle when isPenniless => BuildBank,
        BuildTreasury => open(FirstCampaign),
        BuildFactory when i.getOccupiedChestCount() > 0 && !i.d.db.Flag("playerInfo", "notice", "n40Finished") => Chest,
        BuildWarehouse => open(BetterBarracks),
        BuildLab => open(LargerCamp),
        Task.LargerPalace when hasNewSoldiers => TrainSoldiers,
        _ => null,
    };

    /// <summary>What the banner tells the player to do next.</summary>
    public string proposal
    {
        get
        {
            // A quick war goes on while the player is in his city, so going back to it comes first. Without barracks, he can only have had a look at it.
            if (i.warLeft > 0 && i.hasBarracks) return QuickWar;
            if (i.nextWar is not null) return NextWar;
            // A quest passes the time until the palace has reached its next level.
            if (isPalaceGrowing && hasHint) return fullStore ?? questKey;
            if (taskKey != Task.DailyReward || i.isDailyRewardReady()) return interlude ?? taskKey;
            if (battleMap.calls) return BattleMap;
            // The palace comes before the army, the stores and the quests, because they all grow with it.
            if (new QuestTerms(i, Task.LargerPalace).canBeDone) return Palace;
            if (canFillCamps) return TrainSoldiers;
            if (fullStore is { } store) return store;
            if (hasHint) return questKey;
            if (!i.isQuestFinished(GoToBattle)) return LookAtToday;
            if (!i.hasArmy()) return TrainSoldiers;
            return canFight ? GoToBattle : LookAtToday;
        }
    }

    /// <summary>
    /// The proposal to enlarge a full store, since whatever would go into it is lost. Null if no store is full, or if the player can't or
    /// shouldn't pay for a larger one now.
    /// </summary>
    private string fullStore => isLosing("money") ? FullTreasury : isLosing("material") ? FullWarehouse : null;

    private bool isLosing(string resource) => new StoreRoom(i, resource).free == 0 && u.getStorePrice(resource) is { } price && !QuestTerms.takesFromPalace(i, price);

    /// <summary>
    /// Whether a player who fights has at least half of the places for soldiers empty, and can pay to fill them all. With so few soldiers,
    /// quests that ask for battles would lead to defeats.
    /// </summary>
    private bool canFillCamps => i.isQuestFinished(GoToBattle) && i.getMaxPopulation() - i.getCurrentPopulation() is > 0 and var beds && 2 * beds >= i.getMaxPopulation() && canPay("lightInfantry", beds);

    /// <summary>Whether the player has no soldiers, no gold to train one, and no bank that would ever bring him any.</summary>
    private bool isPenniless => !i.hasArmy() && i.held("money") < i.getCurrentUnitPriceByType("lightInfantry") && i.bestBuilding("Bank") is null;

    /// <summary>Whether the player can't pay for the building that a task needs, and has no factory that would ever bring him the material.</summary>
    private bool lacksMaterial(string task) => i.bestBuilding("Factory") is null
        && (task == TrainSoldiers ? "Barrack" : new QuestTerms(i, task).building) is { } type && i.bestBuilding(type) is null && !new BuildTerms(i, type).canPay;

    private bool canRefill => i.getShopItemGemPriceNr("resource", "materialSmall") <= i.d.db.Long("playerInfo", "gem");

    private bool canFight => i.hasHalfArmy && i.isAttackStaminaEnough() && i.isMatchTSEnough();

    /// <summary>Whether the player can train a kind of soldiers that he doesn't have yet, and the camps are at least a quarter empty.</summary>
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

    /// <summary>Returns the quest if it is open and the player can work on it now; otherwise null.</summary>
    private string open(string quest) =>
        i.getQuest(quest) is { } record && record.Int("assigned") == 1 && record.Int("done") == 0 && new QuestTerms(i, quest).canBeDone ? quest : null;

    /// <summary>Whether the guide's current task is to upgrade the palace, and the upgrade has already begun.</summary>
    public bool isPalaceGrowing => taskKey == Task.LargerPalace && i.bestBuilding("Palace")?.Flag("upgrading") == true;

    private string nameOf(string proposed) => proposed switch
    {
        QuickWar => warTitle,
        FullTreasury or FullWarehouse => i.lng.getText(proposed) + "\n" + i.lng.getText("BtnEnlarge"),
        NoMaterial => i.lng.getText(proposed) + "\n" + i.lng.getText("BtnRefill"),
        NextWar => i.nextWar.Text("arenaType") == "Match" ? i.lng.getText("NextWar") : u.getArenaTitle(i.nextWar),
        Palace => i.lng.getText("BuildingUpgrade").Replace("[1]", u.getBuildingNameByType("Palace")),
        _ => i.lng.getText(proposed + "Name"),
    };

    private string warTitle => i.lng.getText("QuickWar") + "\n" + u.getReadableCountdownText(i.warLeft);
}
