namespace Quorvel.Client;

/// <summary>
/// A chest takes some time to open, and only one opens at a time. Emptying it is a single step: its place becomes free, the player gets
/// what was in it, and both are saved together.
/// </summary>
public partial class DataEngine
{
    /// <summary>The fields of the player's record that hold the open special chest.</summary>
    private const string SpecialRound = "specialRound", RoundThings = "things", RoundSeconds = "secondsLeft";

    /// <summary>
    /// What is left in the special chest that the player is tapping on; null if there is none. It is stored together with the remaining seconds, so
    /// that he can go on after a restart of the game.
    /// </summary>
    public XSONObject specialChestRewards
    {
        get => chests.At(SpecialRound, RoundThings);
        set
        {
            if (value is null) chests.RemoveField(SpecialRound);
            else chests.SetField(SpecialRound, XSONObject.obj.With((RoundSeconds, chestSettings.Int("specialChest", "lastSeconds")), (RoundThings, value)));
        }
    }

    /// <summary>How many seconds the player has left to tap on the special chest.</summary>
    internal int specialChestSeconds
    {
        get => chests.At(SpecialRound) is { } round ? round.Int(RoundSeconds) : chestSettings.Int("specialChest", "lastSeconds");
        set
        {
            chests.At(SpecialRound)?.SetField(RoundSeconds, value);
            syncLocalDB();
        }
    }

    internal XSONObject chestAt(int chestID) => chests["slotData"][chestID];

    public virtual int getChestPrepareTime(int chestID) => chestAt(chestID)["openTime"].Int();

    public virtual void prepareChest(int chestID)
    {
        if (chests.Flag("openingChest")) return;
        var until = d.serverTime + getChestPrepareTime(chestID) * 1000L;
        chests.Set(("openingChest", true), ("openingChestID", chestID), ("openingChestUntil", until));
        sync.setKingData();
        syncLocalDB();
    }

    public virtual int getChestOpenPrice() => calcTimeToGem(chests.Long("openingChestUntil") - d.serverTime);

    public virtual long getChestOpenCountdown() => Math.Max(0, chests.Long("openingChestUntil") - d.serverTime);

    public virtual string getChestOpenCountdownStr() => u.getCountdownText(getChestOpenCountdown());

    /// <summary>Called each second: marks the chest as open once its time has passed.</summary>
    public virtual void checkChestOpenProcess()
    {
        if (player.At("king", "chest") is not { } row || !row.Flag("openingChest") || d.serverTime < row.Long("openingChestUntil")) return;
        chestAt(row.Int("openingChestID")).SetField("canActivate", true);
        u.ctlNoticeSystem?.isChestReadyToOpen = true;
        row.Set(("openingChest", false), ("openingChestID", 0), ("openingChestUntil", 0));
        sync.setKingData();
    }

    public virtual bool anyChestReadyToActivate()
    {
        for (var chestID = 0; chestID < getOccupiedChestCount(); chestID++)
        {
            if (!isChestReadyToActivate(chestID)) continue;
            u.ctlNoticeSystem?.isChestReadyToOpen = true;
            return true;
        }
        return false;
    }

    /// <summary>Whether there is something to do: a chest is open and can be emptied, or a closed one is waiting and no other is being opened.</summary>
    public bool isChestWaiting()
    {
        var (row, waiting) = (player.At("king", "chest"), false);
        for (var chestID = 0; chestID < row.At("slotData")?.Count; chestID++)
            if (isChestReadyToActivate(chestID)) return true;
            else waiting = true;
        return waiting && !row.Flag("openingChest");
    }

    /// <summary>The first chest that can be emptied; -1 if there is none.</summary>
    public int getReadyChest()
    {
        for (var chestID = 0; chestID < chests["slotData"].Count; chestID++)
            if (isChestReadyToActivate(chestID)) return chestID;
        return -1;
    }

    public virtual bool isChestReadyToActivate(int chestID) => chestAt(chestID).Flag("canActivate");

    /// <summary>Empties the chest that is being opened, without waiting for its time.</summary>
    private void openChestAtOnce()
    {
        var chestID = chests.Int("openingChestID");
        chestAt(chestID).SetField("canActivate", true);
        chests.SetField("openingChest", false);
        emptyChest(chestID);
    }

    /// <summary>Empties a chest. The window with its rewards then leads to the next open chest or, if none is open, back to the remaining chests.</summary>
    internal void emptyChest(int chestID)
    {
        if (chestAt(chestID).Text("type") == "specialChest") activateSpecialChest(chestID);
        else activateChest(chestID);
        if (u.rewardUI is not { Active: true }) return;
        if (getReadyChest() >= 0) u.ctlRewardUI.OfferNext(() => emptyChest(getReadyChest()));
        else if (getOccupiedChestCount() > 0) u.ctlRewardUI.ComeBackTo(u.kingChestUI);
    }

    /// <summary>
    /// Empties any chest but the special one. A VIP chest holds scepters and materials for the king. So do about half of the others; the rest hold scrolls
    /// and items.
    /// </summary>
    public virtual void activateChest(int chestID)
    {
        var type = chestAt(chestID).Text("type");
        if (!isChestReadyToActivate(chestID) || type == "specialChest") return;
        var rewards = type == "vipChest" ? getKingAdvantageItem("", true, true)
            : random.Next(0, 100) <= 50 ? getKingAdvantageItem("", true, false) : getScrollItems();
        takeChest(chestID);
        chestRewards = rewards;
        claimRewardInXSONArray(rewards, false);
        syncLocalDB();
        u.unsetPopupUI();
        u.showRewards("Chest");
    }

    /// <summary>
    /// Picks the rewards of a special chest at random, and keeps them in <see cref="specialChestRewards"/>. Each tap gives one of them, as long as there is
    /// time.
    /// </summary>
    public virtual void activateSpecialChest(int chestID)
    {
        if (!isChestReadyToActivate(chestID) || chestAt(chestID).Text("type") != "specialChest") return;
        var rewards = generateSpecialChestRewards();
        takeChest(chestID);
        specialChestRewards = rewards;
        syncLocalDB();
        u.unsetPopupUI();
        u.specialChestClaimUI?.Active = true;
    }

    /// <summary>Gives the player the next reward that still fits into his stores.</summary>
    public virtual void claimSpecialChestRewards()
    {
        var rewards = specialChestRewards;
        for (var at = 0; at < (rewards?.Count ?? 0); at++)
        {
            var reward = rewards[at];
            if (new StoreRoom(this, reward.Text("type")).free == 0) continue;
            rewards.RemoveElement(at);
            u.toastMsgFast.thing = reward;
            claimRewardInXSON(reward, true);
            syncLocalDB();
            return;
        }
    }

    /// <summary>Removes the rewards for which the player didn't tap in time. They are lost.</summary>
    public virtual void resetSpecialChestRewards()
    {
        specialChestRewards = null;
        syncLocalDB();
    }

    /// <summary>Called when the city opens, because the game may have ended while the player was tapping.</summary>
    private void resumeSpecialChest()
    {
        if (specialChestRewards is null) return;
        if (specialChestSeconds > 0) u.specialChestClaimUI?.Active = true;
        else resetSpecialChestRewards();
    }

    /// <summary>
    /// Picks rewards at random, as many as anybody can get by tapping. Some are scepters and materials for the king, some are scrolls and items, and the rest
    /// are resources.
    /// </summary>
    public virtual XSONObject generateSpecialChestRewards()
    {
        var settings = chestSettings["specialChest"];
        var total = settings.Int("lastSeconds") * settings.Int("maxClickPerSecond");
        var gold = Round.ToInt(d.db.Int("gameSettings", "betControl", "goldControl", d.db.Int("buildings", "palaceLv").ToString()) * 0.33f);
        if (allowDebug) xDebug.Log("generateSpecialChestRewards 共需要生成 " + total + " 个奖励， 每个奖励的金币价值 " + gold);

        List<XSONObject> rewards = [];
        for (var round = settings.Int("maxKingAdvantageRound"); round > 0; round--) rewards.AddRange(getKingAdvantageItem("", true, false).list);
        if (allowDebug) xDebug.Log($"王国物品 生成  {new XSONObject([.. rewards]).ToLogString()}");
        for (var round = settings.Int("maxItemRound"); round > 0; round--) rewards.AddRange(getScrollItems().list);
        while (rewards.Count < total) rewards.Add(getRewardResource(gold));

        for (var at = 0; at < rewards.Count; at++)
        {
            var other = random.Next(0, rewards.Count);
            (rewards[at], rewards[other]) = (rewards[other], rewards[at]);
        }
        var heap = new XSONObject([.. rewards]);
        xDebug.LogError($"generateSpecialChestRewards 顺序随机完成 共生成 {heap.Count} 个奖励 内容{heap.ToLogString()}");
        return heap;
    }

    /// <summary>
    /// Removes a chest. Call this before its rewards are given, so that nobody gets them twice, and only while no other chest is being opened:
    /// the chests behind the removed one move up, so "openingChestID" could name the wrong chest.
    /// </summary>
    private void takeChest(int chestID)
    {
        chests["slotData"].RemoveElement(chestID);
        bringVIPChests();
        sync.setKingData();
    }
}
