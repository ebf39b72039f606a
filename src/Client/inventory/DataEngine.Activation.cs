namespace Quorvel.Client;

/// <summary>
/// Activating a scroll uses up resources, parts and copies of the scroll. Activation also takes time, except for the scrolls of a brotherhood.
/// </summary>
public partial class DataEngine
{
    public virtual int getScrollActivateComCount(int itemQuality) => copiesNeeded(itemQuality);
    public virtual int getBroScrollActivateComCount(int itemQuality) => ActivationTerms.BrotherhoodFactor * copiesNeeded(itemQuality);

    /// <summary>
    /// Takes the price, which the caller has checked, and starts the activation. The parts are given by the numbers in their ids: 5 for "item5".
    /// </summary>
    public virtual void scrollAct(
        int timeSand, int coefficientTime, int money, int coefficientMoney, int part1ID, int part2ID, int coefficientPart, string scrollIndex, int scrollNeed)
    {
        activate("scroll", scrollIndex, [scrollIndex], (long)timeSand * coefficientTime, (long)money * coefficientMoney, [part1ID, part2ID], coefficientPart, scrollNeed);
        noteActivation("scrollAct" + scrollIndex, (long)timeSand * coefficientTime, (long)money * coefficientMoney, scrollNeed);
    }

    /// <summary>Activates a compound scroll, which uses up copies of the two scrolls that it joins.</summary>
    public virtual void compoundscrollAct(
        int timeSand, int coefficientTime, int money, int coefficientMoney, int part1ID, int part2ID, int coefficientPart, string scrollIndex, string com1ID, string com2ID, int scrollNeed)
    {
        activate("compoundScroll", scrollIndex, [com1ID, com2ID], (long)timeSand * coefficientTime, (long)money * coefficientMoney, [part1ID, part2ID], coefficientPart, scrollNeed);
        noteActivation("compoundscrollAct" + scrollIndex, (long)timeSand * coefficientTime, (long)money * coefficientMoney, scrollNeed);
    }

    public virtual void broScrollAct(
        int timeSand, int coefficientTime, int money, int coefficientMoney, int part1ID, int part2ID, int coefficientPart, string scrollIndex, int scrollNeed, int inc) =>
        activateOfBrotherhood("scrolls", scrollIndex, [scrollIndex], (long)timeSand * coefficientTime, (long)money * coefficientMoney, [part1ID, part2ID], coefficientPart, scrollNeed, inc);

    public virtual void broCompoundscrollAct(
        int timeSand, int coefficientTime, int money, int coefficientMoney, int part1ID, int part2ID, int coefficientPart, string scrollIndex, int scrollNeed, int inc) =>
        activateOfBrotherhood("compoundScrolls", scrollIndex,
            [u.getBroScrollActivateCom1ID("compoundScroll", scrollIndex), u.getBroScrollActivateCom2ID("compoundScroll", scrollIndex)],
            (long)timeSand * coefficientTime, (long)money * coefficientMoney, [part1ID, part2ID], coefficientPart, scrollNeed, inc);

    /// <summary>How long an activation takes now, as a fraction of its normal time.</summary>
    public virtual float getScrollActTimeBuff() => reduced("ReduceScrollTime", "ReduceScrollTime2");

    /// <summary>How much time sand an army's march to a city of the world costs now, as a fraction of the normal price.</summary>
    public virtual float getWWTSBuff() => reduced("ReduceWWTS", "ReduceWWTS2");

    /// <summary>Whether the player can activate the scroll now: he can pay for it, and it is neither mastered nor already being activated.</summary>
    public bool canActivateScroll(string scrollType, string scrollIndex) => !isScrollActivating(scrollType, scrollIndex) && new ActivationTerms(this, scrollType, scrollIndex).met;

    /// <summary>Whether no scroll can teach the player's soldiers anything more.</summary>
    internal bool hasMasteredScrolls => Array.TrueForAll(["scroll", "compoundScroll"], kind => scrollsOf(kind).All(id => getScrollPower(kind, id) >= Mastered));

    public virtual bool isScrollActivating(string scrollType, string scrollIndex)
    {
        if (scrollRecord(scrollType, scrollIndex) is not { } scroll)
        {
            xDebug.LogError("没有这个卷轴 " + scrollType + " " + scrollIndex + " @" + nameof(isScrollActivating));
            return false;
        }
        if (!scroll.HasField("activating")) scroll.SetField("activating", false);
        return scroll.Flag("activating");
    }

    /// <summary>Milliseconds until the activation ends; negative after its end.</summary>
    public virtual long getScrollActivateCountdown(string scrollType, string scrollIndex) => scrollRecord(scrollType, scrollIndex).Long("activatingUntil") - d.serverTime;

    public virtual void gemRequestFinishScrollActivate(string scrollType, string scrollIndex)
    {
        gemUsageInfo = newGemUsage("finishScrollActivate", lng.getText("GemRequestUpgrade"));
        gemUsageInfo.Set(("scrollType", scrollType), ("scrollIndex", scrollIndex));
        offerGemUsage(() => isScrollActivating(scrollType, scrollIndex) ? calcTimeToGem(Math.Max(0, getScrollActivateCountdown(scrollType, scrollIndex))) : 0);
    }

    /// <summary>Offers to sell the player, for gems, everything that he lacks for the next activation.</summary>
    public virtual void gemRequestBuyScrollMaterial(string scrollType, string scrollIndex)
    {
        var (terms, value) = (new ActivationTerms(this, scrollType, scrollIndex), 0L);
        var item = (long)d.db.Int("gameSettings", "itemGemRatio") * palaceLv;
        gemUsageInfo = newGemUsage("buyScrollMaterial", lng.getText("GemRequestBuyItem"));
        if (terms.com2 is not null) lack("com2", terms.com2, terms.copies - terms.Held(terms.com2), d.db.Long("Scrolls", terms.com2, "money"));
        lack("com1", terms.com1, terms.copies - terms.Held(terms.com1), d.db.Long("Scrolls", terms.com1, "money"));
        lack("item1", terms.part1, terms.parts - terms.HeldParts(terms.part1), item);
        lack("item2", terms.part2, terms.parts - terms.HeldParts(terms.part2), item);
        lack("money", null, terms.money - terms.heldMoney, 1);
        lack("timeSand", null, terms.timeSand - terms.heldTimeSand, 3);
        offerGemUsage(() => calcResourceToGem((int)Math.Min(int.MaxValue, value), "money"));

        void lack(string name, string id, long missing, long each)
        {
            if (missing <= 0) return;
            if (id is null) gemUsageInfo.SetField(name, missing);
            else gemUsageInfo.Set((name + "ID", id), (name + "Number", missing));
            value += missing * each;
            xDebug.Log($"{name} {id} {missing} x {each}");
        }
    }

    /// <summary>The number in the id of a scroll, an item or a recipe.</summary>
    public virtual int getNumberFromString(string str) =>
        int.Parse(str.Replace("recipe", "").Replace("scroll", "").Replace("item", "").Replace("compoundScroll", ""), System.Globalization.CultureInfo.InvariantCulture);

    private static int copiesNeeded(int quality)
    {
        if (quality is < 1 or > 5) xDebug.LogError("itemQuality 超过限制 " + quality);
        return ActivationTerms.CopiesAt(quality);
    }

    private void activate(string type, string index, string[] used, long timeSand, long money, int[] parts, int partsNeeded, int copies)
    {
        lock (Database.gate)
        {
            player["timeSand"]["curPoints"].IncNumber(-timeSand);
            player["money"]["curPoints"].IncNumber(-money);
            foreach (var part in parts)
            {
                d.db["items"][NumberedIDs.Items[part]]["count"].IncNumber(-partsNeeded);
                sync.setItem(NumberedIDs.Items[part]);
            }
            foreach (var scroll in used) d.db["scrolls"][scroll]["lv1Count"].IncNumber(-copies);
            scrollRecord(type, index).Set(("activatingUntil", d.serverTime + Round.ToLong(timeSand * 1000 * getScrollActTimeBuff())), ("activating", true));
            foreach (var scroll in used) sync.setScroll(scroll);
            if (type == "compoundScroll") sync.setCompoundScroll(index);
            incDailyTaskNumber("task2", 1);
        }
        syncLocalDB();
        tk.needUpdate = true;
    }

    private void noteActivation(string category, long timeSand, long money, int copies)
    {
        analysisEvent(category + "scrollNeed" + copies, "", "timeSand", timeSand);
        analysisEvent(category + "scrollNeed" + copies, "", "money", money);
        analysisEvent(category, "", "scrollNeed", copies);
    }

    private void activateOfBrotherhood(string section, string index, string[] used, long timeSand, long money, int[] parts, int partsNeeded, int copies, int inc)
    {
        var brotherhood = d.db["brotherhood"];
        brotherhood["timeSand"].IncNumber(-timeSand);
        brotherhood["money"].IncNumber(-money);
        foreach (var part in parts) brotherhood["items"][NumberedIDs.Items[part]]["count"].IncNumber(-partsNeeded);
        foreach (var scroll in used) brotherhood["scrolls"][scroll]["lv1Count"].IncNumber(-copies);
        brotherhood[section][index]["power"].IncNumber(inc);
        showInventoryAnew();
    }

    /// <summary>The share of a price or time that remains after one of two items has reduced it. If both items are active, only the second counts.</summary>
    private float reduced(string item, string better)
    {
        var (ends, control) = (player.At("advancedBuff"), d.db.At("gameSettings", "itemControlV2"));
        var running = d.serverTime <= ends.Long(better) ? better : d.serverTime <= ends.Long(item) ? item : null;
        return running is null ? 1 : 1 - control.Int(running, "effect") / 100f;
    }

    private XSONObject scrollRecord(string scrollType, string scrollIndex) =>
        scrollType is "scroll" or "compoundScroll" ? d.db.At(NumberedIDs.Section(scrollType), scrollIndex ?? "") : null;

    /// <summary>The ids of all scrolls of a kind, in the order of their table.</summary>
    private FieldNames scrollIDs(string scrollType) => scrollTable(scrollType).Keys();

    /// <summary>The ids of all scrolls of a kind except the magic ones, from which soldiers learn nothing.</summary>
    internal IEnumerable<string> scrollsOf(string scrollType) => scrollIDs(scrollType).Except(magicScrolls);

    private XSONObject scrollTable(string scrollType) => d.db[scrollType == "scroll" ? "Scrolls" : "CompoundScrolls"];

    /// <summary>The player's record of the soldiers that a scroll makes stronger; null if the scroll isn't for one type of soldiers.</summary>
    internal XSONObject getScrollSoldiers(string scrollType, string scrollIndex) =>
        scrollType is "scroll" or "compoundScroll" && d.db.At("Units", scrollTable(scrollType).Text(scrollIndex, "unlockUnit")) is { } unit ? d.db.At("units", unit.Text("unitType")) : null;

    private XSONObject soldiersOf(string scrollType, string scrollIndex) =>
        d.db["units"][d.db["Units"][scrollTable(scrollType)[scrollIndex]["unlockUnit"].str]["unitType"].str];

    private void showInventoryAnew()
    {
        u.ctlInventoryOperate?.refresh();
        u.ctlInventoryActivate?.refresh();
    }
}
