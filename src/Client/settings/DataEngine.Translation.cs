namespace Quorvel.Client;

/// <summary>
/// Texts that players help to translate. The reward waits in the player's record: he gets it when he leaves the screen or, if the game ended there, when the
/// city opens again, on whichever device.
/// </summary>
public partial class DataEngine
{
    internal const int TranslationTimeSand = 1000;
    private const int TranslationExperience = 100;
    private const string TranslationDue = "translationDue";

    internal int translationGem => d.db.Int("gameSettings", "translationGem");

    /// <summary>Texts that players may translate. If there are none, the battles that the player had asked for open.</summary>
    public virtual void getTranslationListSucceeded(BSONObject reply)
    {
        u.waiting = false;
        if (!succeeded(reply)) xDebug.LogError("getTranslationList 返回失败");
        else if (reply["keyList"] is { Count: > 0 } texts)
        {
            u.ctlTranslationUI.translationList = texts.ToXSONObject();
            u.setPopupBefore(u.battleEntranceUI, u.translationUI);
            return;
        }
        u.setPopupUI(u.battleEntranceUI, "");
    }

    internal void noteTranslation() => player.SetField(TranslationDue, true);

    /// <summary>False when no reward is due.</summary>
    internal bool payTranslation()
    {
        if (!player.Flag(TranslationDue)) return false;
        player.SetField(TranslationDue, false);
        incExp(TranslationExperience);
        var timeSand = earn("timeSand", TranslationTimeSand);
        incGem(translationGem);
        syncLocalDB();
        analysisEvent("gemFromTranslation", "", "", translationGem);
        var told = lng.getText("DailyRewardHint").Replace("[1]", u.getNumberText(TranslationExperience)).Replace("[2]", u.getNumberText(timeSand)).Replace("[3]", u.getNumberText(translationGem));
        // The day's reward shows more behind this text: here, a separator at its end is taken off.
        u.toast(told.Trim(',', '，', '、', '،', ' '), "green");
        return true;
    }
}
