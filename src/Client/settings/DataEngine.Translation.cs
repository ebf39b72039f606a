namespace Quorvel.Client;

/// <summary>
/// Asks players to help translate texts. When a player has translated all texts, this is noted in his record. He gets the reward
/// when he leaves the screen or, if the game ended before that, the next time the city opens on any of his devices.
/// </summary>
public partial class DataEngine
{
    internal const int TranslationTimeSand = 1000;
    private const int TranslationExperience = 100;
    private const string TranslationDue = "translationDue";

    internal int translationGem => d.db.Int("gameSettings", "translationGem");

    /// <summary>
    /// Called after the player has pressed the battle button. If the server has sent texts to translate, they are shown before the choice of battles.
    /// </summary>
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

    /// <summary>Gives the player the reward. False if none is due.</summary>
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
        // The day's reward uses the same text and adds more to it. So the text may end with a separator, which is removed here.
        u.toast(told.Trim(',', '，', '、', '،', ' '), "green");
        return true;
    }
}
