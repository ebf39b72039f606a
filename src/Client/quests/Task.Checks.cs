/*
 * Moves quests from unopened to assigned to done by comparing the rows of the quest table with the
 * player's current values. checkTask passes each row to Check, which asks Opens or Ends, depending
 * on the quest's state, and records a change through Mark. Most of these values come from
 * hashTable, so it must be up to date before a check. openQuestsOf opens quests for one given
 * level without consulting hashTable, and validTask only logs names that don't match.
 */
using System.Globalization;

namespace Quorvel.Client;

/// <summary>
/// Finds out which quests open and which are done. Some quests open only at one exact level or count, such as palace level 5, and not at
/// a higher one.
/// </summary>
public partial class Task
{
    /// <summary>Checks all quests except the guide's. A quest that opens during this check can't be completed until the next check.</summary>
    public virtual void checkTask()
    {
        // The try encloses the whole loop, so an exception in one row ends this pass. Quests
        // marked before it stay marked.
        try
        {
            i.startTimeTrace();
            var table = Tasks;
            for (var at = 0; at < table.Count; at++)
                if (table.keys[at] is var key && key.Contains("task", StringComparison.Ordinal)) Check(key, table[at]);
            i.timeTrace("Task 遍历总耗时");
        }
        catch (Exception exception)
        {
            i.ExceptionHandler(exception);
        }
    }

    /// <summary>Opens the quests that require exactly this level. Without this call, a player who skips the level would never see them.</summary>
    public void openQuestsOf(string unlockObj, int unlockLv)
    {
        foreach (var key in Tasks.keys)
        {
            var info = Tasks[key];
            // These three categories open only when the value equals unlockLv: a quest for level 5
            // no longer opens in Opens once the value is 6. Those compared with >= need no such
            // help.
            if (info.Text("unlockObj") != unlockObj || info.Long("unlockLv") != unlockLv || info.Text("category") is not ("buildings" or "battles" or "strategy")) continue;
            if (tasks[key] is { } task && !Is(task, "assigned")) Open(key, info["category"].str);
        }
    }

    /// <summary>
    /// Takes at most one step per call: an unassigned quest can only open, and an assigned one can
    /// only be completed.
    /// </summary>
    private void Check(string key, XSONObject info)
    {
        var (task, category) = (tasks[key], info["category"].str);
        if (!Is(task, "assigned"))
        {
            if (Opens(category, info)) Open(key, category);
        }
        else if (!Is(task, "done") && Ends(category, info))
        {
            if (category == "scrolls") xDebug.LogError($"========== 检测到新任务完成 {key} targetObjStr {info["targetObj"].str} targetLv {info["targetLv"].GetNumber()}");
            Mark(key, "done");
            i.analysisEvent("TaskFinish" + key, "Finish", key, 1);
        }
    }

    private void Open(string key, string category)
    {
        Mark(key, "assigned");
        if (category != "council") i.analysisEvent("TaskAssign" + key, "Assign", key, 1);
    }

    /// <summary>
    /// A civilization's unlockLv counts from 1, so 3 reads the name at index 2 of civUnlocked.
    /// Categories without a case, such as "guide", never open here.
    /// </summary>
    private bool Opens(string category, XSONObject info) => category switch
    {
        "scrolls" or "compoundScrolls" => info["unlockObj"].str is var unit && (unit == "any" || IsPresent(unit)),
        "buildings" or "battles" or "strategy" => hashTable[info["unlockObj"].str] == info["unlockLv"].GetNumber(),
        "gloryMedals" or "interact" or "council" => hashTable[info["unlockObj"].str] >= info["unlockLv"].GetNumber(),
        "civilizations" => hashTable[civUnlocked[info["unlockLv"].GetNumber() - 1]] == 1,
        _ => false,
    };

    /// <summary>
    /// Unlike opening, completion accepts any higher value: with a targetLv of 5, a value of 7 is
    /// enough. "council" has no case, so this check never completes such quests;
    /// DataEngine.finishTask can.
    /// </summary>
    private bool Ends(string category, XSONObject info) => category switch
    {
        "scrolls" => i.getScrollQuality("scroll", "scroll" + info["targetObj"].str) >= info["targetLv"].GetNumber(),
        "compoundScrolls" => i.getScrollQuality("compoundScroll", "compoundScroll" + info["targetObj"].str) >= info["targetLv"].GetNumber(),
        "buildings" or "battles" or "strategy" or "gloryMedals" or "interact" => hashTable[info["targetObj"].str] >= info["targetLv"].GetNumber(),
        "civilizations" => hashTable[civStat[int.Parse(info["targetObj"].str, CultureInfo.InvariantCulture) - 1]] == 1,
        _ => false,
    };

    /// <summary>Whether the player now has this kind of soldier, such as "Spearman", and not an earlier or later one of the same type.</summary>
    private bool IsPresent(string unit)
    {
        // "Units" describes each kind of soldier, while "units" holds the player's current phase
        // by type. If the kind has phase 2 and the player's type is at phase 3, the result is
        // false.
        var row = i.d.db["Units"][unit];
        return row["unitPhase"].GetNumber() == i.d.db["units"][row["unitType"].str]["unitPhase"].GetNumber();
    }

    /// <summary>Logs each unknown name in the table of quests.</summary>
    public virtual void validTask() => i.guard(() =>
    {
        xDebug.Log(" task检查开始 ");
        var table = Tasks;
        for (var at = 0; at < table.Count; at++)
            if (table.keys[at] is var key && key.Contains("task", StringComparison.Ordinal)) Validate(key, table[at]);
        xDebug.Log(" 任务 key 检查完毕");
    });

    /// <summary>
    /// Categories without a case, such as "council", are not validated.
    /// </summary>
    private void Validate(string key, XSONObject info)
    {
        var (unlock, target) = (info["unlockObj"].str, info["targetObj"].str);
        switch (info["category"].str)
        {
            case "scrolls": Scroll("Scrolls", "scroll"); break;
            case "compoundScrolls": Scroll("CompoundScrolls", "compoundScroll"); break;
            case "buildings": Known(" 建筑key不存在 ", " 建筑key不存在 "); break;
            case "battles": Known(" battle key不存在 ", " battle key不存在 "); break;
            case "gloryMedals": Known(" gloryMedals key不存在 ", " gloryMedals key不存在 "); break;
            case "strategy": Known(" intelligenceLv key不存在 ", " 策略名称 key不存在 "); break;
            case "interact": Known(" unlockObj key不存在 ", " targetObjStr key不存在 "); break;
            case "civilizations":
                // Here the number becomes part of the name: an unlockLv of 3 expects the key
                // "civUnlocked3".
                var number = info["unlockLv"].GetNumber().ToString();
                Expect(hashTable.ContainsKey("civUnlocked" + number), " civUnlocked 序号不存在 ", number);
                Expect(hashTable.ContainsKey("civStat" + target), " civStat 序号不存在 ", target);
                break;
        }

        // Both names must be keys of hashTable, because Opens and Ends look them up there.
        void Known(string noUnlock, string noTarget)
        {
            Expect(hashTable.ContainsKey(unlock), noUnlock, unlock);
            Expect(hashTable.ContainsKey(target), noTarget, target);
        }

        void Scroll(string section, string kind)
        {
            // The unit is null if the scroll has no row or names no unit. Then only the missing
            // number is logged, and the comparison is skipped.
            var unit = i.d.db.At(section, kind + target)?["unlockUnit"].str;
            Expect(unit is not null, " 卷轴序号不存在 ", target);
            if (unit is not null) Expect(unit == unlock, " 卷轴序号和解锁unit不匹配 数据库的解锁是 ", unit);
        }

        // Logs and carries on, so one quest can report several problems.
        void Expect(bool holds, string problem, string value)
        {
            if (!holds) xDebug.LogError(key + problem + value);
        }
    }
}
