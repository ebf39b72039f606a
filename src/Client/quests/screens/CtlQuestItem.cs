using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>A quest: what it asks for, its rewards, and a button that takes the player to where he can do it, or claims the rewards.</summary>
public class CtlQuestItem : LiveView
{
    /// <summary>The quest's key.</summary>
    public string index = "";

    public string category = "";

    [Scene] public Text questTitle, questContent, questHint, jumpButtonTitle;
    [Scene] public ResourceCell rewardTimeSand, rewardExp, rewardGem;
    [Scene] public SceneObject claimButton, jumpButton, progress;
    [Scene] public Image progressFill;
    [Scene] public Text progressTitle;
    [Scene] public Image questSign;

    /// <summary>A frame that is shown while the main display suggests this quest.</summary>
    [Scene] public SceneObject named;

    private (int Reached, int Target)? shown;

    public XSONObject quest => i.getQuest(index);
    public XSONObject questInfo => i.getQuestInfo(index);

    public override void updateUI() => fastUpdate();

    public virtual void manualUpdate()
    {
        Object.Active = quest is not null && questInfo is not null;
        if (!Object.Active) return;
        var info = questInfo;
        category = info.Text("category");
        var soldiers = category is "scrolls" or "compoundScrolls" ? u.getGreenText(u.getUnitShowNameByName(info.Text("unlockObj"))) : "";
        questSign.SpriteName = Sign;
        questTitle.Value = i.lng.getText(index + "Name");
        questContent.Value = Described(info);
        questHint.Object.Active = soldiers != "";
        questHint.Value = i.lng.getText("QuestScrollHint").Replace("[1]", soldiers);
        rewardTimeSand.Show(info.Long("timeSand"));
        rewardExp.Show(info.Long("expGained"));
        rewardGem.Show(info.Long("gem"));
        jumpButtonTitle.Value = i.lng.getText(WayTitle);
        fastUpdate();
    }

    /// <summary>
    /// Shows the player's progress, and the button that takes him to where he can do the quest. When the quest is done, a button
    /// that claims the rewards takes their place.
    /// </summary>
    public virtual void fastUpdate()
    {
        if (quest is null)
        {
            Object.Active = false;
            return;
        }
        var done = quest.Int("done") == 1;
        jumpButton.Active = !done && jumpButtonTitle.Value != "";
        claimButton.Active = done;
        claimButton.Allow(done && quest.Int("rewarded") == 0);
        progress.Active = !done && category is not ("scrolls" or "compoundScrolls" or "civilizations" or "council");
        named.Active = !done && index == u.ctlNormal.questKey;
        if (progress.Active) ShowProgress(new QuestTerms(i, index));
    }

    private void ShowProgress(QuestTerms terms)
    {
        var (reached, target) = (terms.reached, terms.wanted);
        if (shown == (reached, target)) return;
        shown = (reached, target);
        progressFill.Fill = target > 0 ? (float)reached / target : 0;
        progressTitle.Value = u.getNumberText(reached) + "/" + u.getNumberText(target);
    }

    public virtual void claimRewards()
    {
        if (quest.Int("rewarded") == 1) return;
        var key = index;
        u.askRoom([("timeSand", questInfo.Long("timeSand"))], "ClaimAnyway", () =>
        {
            i.tk.getReward(key);
            i.syncLocalDB();
            u.flyGoods(claimButton, "timeSand", "gem");
        });
    }

    public virtual void jumpToUI() => u.leadTo(index);

    /// <summary>The title of <see cref="jumpButton"/>. It names the place to which the button takes the player, or what he can do there.</summary>
    private string WayTitle => category switch
    {
        "scrolls" or "compoundScrolls" => "BtnInventory",
        "civilizations" => "Civilization",
        "battles" or "gloryMedals" => "BtnBattle",
        "strategy" => "Strategy",
        "council" => "BtnCouncil",
        "interact" => "BtnBrotherhood",
        "buildings" when i.bestBuilding(new QuestTerms(i, index).building) is null => "BtnBuild",
        "buildings" => "BtnUpgrade",
        _ => "ShowMe",
    };

    private string Sign => category switch
    {
        "guide" => "btnGuide",
        "scrolls" or "compoundScrolls" => "btnScroll",
        "buildings" => "btnBuild",
        "civilizations" => "btnEvolve",
        "battles" or "gloryMedals" => "btnBattle",
        "strategy" => "btnResearch",
        "interact" => "btnBrotherhood",
        "council" => "btnCouncil",
        _ => "btnMissions",
    };

    private string Described(XSONObject info)
    {
        var (target, number) = (info.Text("targetObj"), info.Long("targetLv").ToString());
        // The text says which power the scroll needs. A star count would be ambiguous, because it starts again with each quality.
        var power = i.scrollQualityToPower(info.Int("targetLv")).ToString();
        var (first, second) = category switch
        {
            "scrolls" => (u.getGreenText(u.getInventoryItemName("scroll", "scroll" + target)), power),
            "compoundScrolls" => (u.getGreenText(u.getInventoryItemName("compoundScroll", "compoundScroll" + target)), power),
            "buildings" => (u.getBuildingUpgradeNoticeByType(new QuestTerms(i, index).building), null),
            "gloryMedals" => (u.getGreenText(number), null),
            "strategy" => (u.getGreenText(i.lng.getText(target + "Name")), u.getGreenText(u.getBuildingNameByType("Intelligence"))),
            _ => (null, null),
        };
        var text = i.lng.getText(index + "Desc");
        if (first is not null) text = text.Replace("[1]", first);
        return second is null ? text : text.Replace("[2]", second);
    }
}
