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

    /// <summary>Call this when the player has read how his attack went: then he has time for a question.</summary>
    internal void seekTranslator()
    {
        if (isTranslationReady()) r.getTranslationList(BSONObject.obj);
    }

    /// <summary>Shows the player the texts that the server has sent. If he has already gone on to something else, he is asked after another attack.</summary>
    public virtual void getTranslationListSucceeded(BSONObject reply)
    {
        if (!succeeded(reply)) xDebug.LogError("getTranslationList 返回失败");
        else if (u.isCityInView)
        {
            player.SetField("translationHelped", true);
            if (reply["keyList"] is not { Count: > 0 } texts) return;
            u.ctlTranslationUI.translationList = texts.ToXSONObject();
            u.setPopupUI(u.translationUI, "");
        }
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
