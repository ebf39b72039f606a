using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>What the guide proposes to do next, one of the quests to think of, and whether the day has something to give.</summary>
public partial class CtlNormal
{
    [Scene] public SceneObject guideContainer, guideUI;
    [Scene("guideTitle")] public Text guideTitleText;
    [Scene] public Animator guideSign;
    [Scene("guideUI")] public BtnGuideDetails btnGuideDetails;
    [Scene] public SceneObject dailyRow, questHint, dailyNotice;
    [Scene("questHintTitle")] public Text questHintText;

    internal const string BattleMap = "battleMap", QuickWar = "quickWar", NextWar = "nextWar", Palace = "palaceLv", Chest = "openChest", FullTreasury = "TreasuryFull", FullWarehouse = "WarehouseFull";

    /// <summary>What has a way of its own, beside quests.</summary>
    internal static readonly string[] Ways = [BattleMap, QuickWar, NextWar, Palace, Chest, FullTreasury, FullWarehouse];

    private const string TrainSoldiers = "task2", GoToBattle = "task3", LookAtToday = "task5";
    private const string BuildTreasury = "task7", BuildFactory = "task8", BuildWarehouse = "task9", BuildLab = "task10";
    private const string LargerCamp = "task102", BetterBarracks = "task103", FirstCampaign = "task300", MoreAttacks = "task311";

    [Scene("waiting/battleMap")] public Unlock battleMap;

    public string taskKey, taskTitle;

    /// <summary>The quest that is hinted at, "" for none; null when one is to be drawn.</summary>
    public string questKey;

    /// <summary>What the banner names.</summary>
    private string shownKey;

    private double nextLook;

    /// <summary>What kinds of quests were hinted at last.</summary>
    private readonly Queue<string> lately = new();

    /// <summary>The guide leads: it has a task for him, or its first one hasn't come yet.</summary>
    internal bool isGuided => taskKey != Task.DailyReward || !guideContainer.Active;

    private bool hasHint => questKey is not (null or "" or Task.DailyReward);

    /// <summary>
    /// Five buildings in a row would be a chore: before the next one comes a deed that makes use of those that stand, as long as it can be done. Null for none.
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
            // A war goes on without him.
            if (i.warLeft > 0) return QuickWar;
            if (i.nextWar is not null) return NextWar;
            // A quest passes the time.
            if (isPalaceGrowing && hasHint) return fullStore ?? questKey;
            if (taskKey != Task.DailyReward || i.isDailyRewardReady()) return interlude ?? taskKey;
            if (battleMap.calls) return BattleMap;
            // All else grows with it.
            if (new QuestTerms(i, Task.LargerPalace).canBeDone) return Palace;
            if (canFillCamps) return TrainSoldiers;
            if (fullStore is { } store) return store;
            if (hasHint) return questKey;
            if (!i.hasArmy()) return TrainSoldiers;
            return canFight ? GoToBattle : LookAtToday;
        }
    }

    /// <summary>What the city earns and he wins is lost there, and he can have it enlarged. Null for none.</summary>
    private string fullStore => isLosing("money") ? FullTreasury : isLosing("material") ? FullWarehouse : null;

    private bool isLosing(string resource) => new StoreRoom(i, resource).free == 0 && u.getStorePrice(resource) is { } price && !QuestTerms.takesFromPalace(i, price);

    /// <summary>Half of the beds are empty, and he can pay soldiers for all of them: with so few, quests of battles would lead into defeats.</summary>
    private bool canFillCamps => i.getMaxPopulation() - i.getCurrentPopulation() is > 0 and var beds && 2 * beds >= i.getMaxPopulation()
        && i.held("money") >= beds * i.d.db.Long("units", "lightInfantry", "price") && i.held("timeSand") >= beds * i.d.db.Long("units", "lightInfantry", "trainTime");

    private bool canFight => hasHalfArmy && i.isAttackStaminaEnough() && i.isMatchTSEnough();

    private bool hasHalfArmy => 2 * i.getCurrentPopulation() >= i.getMaxPopulation();

    /// <summary>The barracks train a kind of which he has none yet, a quarter of the beds is free for them, and he can pay one.</summary>
    private bool hasNewSoldiers
    {
        get
        {
            if (4 * i.getCurrentPopulation() > 3 * i.getMaxPopulation()) return false;
            foreach (var type in Names.Units)
                if (i.isUnitTypeUnlocked(type) && i.d.db.Int("units", type, "own") == 0
                    && i.held("money") >= i.getCurrentUnitPriceByType(type) && i.held("timeSand") >= i.getCurrentUnitTimeSandByType(type)) return true;
            return false;
        }
    }

    /// <summary>That quest, if it isn't done and nothing is missing but the deed.</summary>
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

    private void ShowGuide()
    {
        // Between two of the guide's tasks there is none for a moment: then the last one stays.
        if (i.getAvaiableGuideTask() is var open && (open != Task.DailyReward || taskKey is null || i.isQuestFinished(Task.Guide[^1]))) taskKey = open;
        FinishFilledCamps();
        DrawQuest();
        var next = proposal;
        btnGuideDetails.isNormalTask = next == "";
        if (next != shownKey && guideUI.ActiveInScene) guideSign.Play("Gained");
        if (next != shownKey || taskTitle is null) guideTitleText.Value = taskTitle = nameOf(next);
        shownKey = next;
        // It waits while a building looks for its place.
        guideUI.Active = !u.moveLock;
        // Until its first task opens it would name the daily reward.
        guideContainer.Active = i.d.db.Int("tasks", Task.Guide[0], "assigned") == 1;
        questHint.Active = hasHint && next != questKey;
    }

    /// <summary>Soldiers may have come without an order, too: then there is nobody left to train.</summary>
    private void FinishFilledCamps()
    {
        if (taskKey != TrainSoldiers || i.isQuestFinished(taskKey) || !i.hasArmy() || i.getCurrentPopulation() < i.getMaxPopulation()) return;
        i.finishTask(taskKey);
        u.ctlNoticeUI.finishErrand(taskKey);
    }

    /// <summary>As long as the guide leads, it has the word alone. Then, and while the palace grows, a quest is hinted at that the player can do something for.</summary>
    private void DrawQuest()
    {
        if (taskKey != Task.DailyReward && !isPalaceGrowing || !guideContainer.Active) questKey = null;
        else if (questKey is null || i.isQuestFinished(questKey) || !canStillBeDone())
        {
            const int Lately = 3;
            var before = KindOf(questKey);
            // While the palace grows for the first time, the army that has just been trained shows what it can do.
            questKey = (before is null && isPalaceGrowing && hasHalfArmy ? open(MoreAttacks) : null) ?? i.getAvaiableQuestsNotice();
            // Another kind of deed is a welcome change, if there is one.
            for (var draw = 0; draw < 8 && lately.Contains(KindOf(questKey)); draw++) questKey = i.getAvaiableQuestsNotice();
            lately.Enqueue(KindOf(questKey));
            if (lately.Count > Lately) lately.Dequeue();
            NameQuest();
        }
    }

    private string KindOf(string quest) => quest is null or "" ? null : i.getQuestInfo(quest)?.Text("category");

    /// <summary>Asked once a second.</summary>
    private bool canStillBeDone()
    {
        if (!hasHint || Stage.Clock.Seconds < nextLook) return true;
        nextLook = Stage.Clock.Seconds + 1;
        return new QuestTerms(i, questKey).canBeDone;
    }

    private void NameQuest() => questHintText.Value = questKey is null or "" ? "" : i.lng.getText(questKey + "Name");
}
