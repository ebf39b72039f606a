/*
 * Builds a Preferences key from the day, the retention date, the palace level or the battle count,
 * and records the milestone only while its key is unset.
 */
using System.Globalization;
using Quorvel.Engine;

namespace Quorvel.Client;

public partial class Sync
{
    /// <summary>Records the player's progress for the analytics log, each milestone only once per device.</summary>
    private void recordMilestones()
    {
        var today = i.getDateKey(i.d.serverTime);
        once(today, () => i.analysisEvent("LoginDate", today, today, 0));

        var since = i.getRetentionDateKey();
        once(since, () => i.analysisManager?.setProperty(since, 1));

        int palace = Math.Max(1, (int)db["buildings"]["palaceLv"].GetNumber());
        reach("THLv", "TH", palace);

        int battles = player["matchBattleCount"].GetNumber();
        if (battles is <= 10 or 15 or 20 or 30 or 50 or 100) reach("MatchBattleCount", "MatchBattleCount", battles);
    }

    private void reach(string milestone, string key, int value)
    {
        var text = value.ToString(CultureInfo.InvariantCulture);
        // Name and number together form the key, so palace level 7 is remembered as "TH7".
        once(key + text, () => i.analysisEvent(milestone, text, text, value));
    }

    private static void once(string key, Action record)
    {
        if (Preferences.GetNumber(key) != 0) return;
        record();
        // Set only after the recording has returned, so a milestone whose recording throws is
        // tried again.
        Preferences.Set(key, 1);
    }
}
