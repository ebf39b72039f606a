using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>What a civilization gives and costs, and how long the people still need to learn it.</summary>
public class CtlCivilizationUI : LiveView
{
    /// <summary>
    /// The number of the civilization that is shown. It stays the same when the screen opens again, unless the people have learned that
    /// civilization.
    /// </summary>
    public string activeIndex = "1";

    /// <summary>The cards, one for each civilization, in the order of the table.</summary>
    [Scene] public SceneObject civList;

    [Scene] public Image civIcon, upgradingBar;
    [Scene] public Text civTitle, civDesc, civEvolved, civBonus, civOpens, civNeeds, evolveTime, upgradingCountdown, finishPrice, labButtonTitle;
    [Scene] public SceneObject upgradeNeedUI, upgradingUI, evolveButton, labButton, allLearned;
    [Scene] public Requirement requireCivRes, requireLab;

    internal CivilizationTerms terms => new(i, "civilization" + activeIndex);

    private readonly List<CtlCivilizationItem> cards = [];

    /// <summary>The number of the civilization whose texts are shown.</summary>
    private string described;

    public override void OnEnabled()
    {
        described = null;
        var names = i.d.db.Keys("Civilizations");
        cards.Show(civList, "Civilization", names.Count, (card, at) => (card.place, card.index, card.Object.Name) = (at, CivilizationTerms.NumberOf(names[at]), "civilization" + at));
        allLearned.Active = terms.isKnown && !goOn();
        base.OnEnabled();
        // The list can't scroll to a card until the cards have their places.
        Stage.Post(showActive);
    }

    private void showActive()
    {
        var card = cards.Find(card => card.index == activeIndex)?.Object;
        card?.GetInParents<ScrollView>().ScrollTo(card);
    }

    /// <summary>
    /// Chooses the civilization that the people are learning or, if they are learning none, the one that they can learn soonest. Returns false if
    /// they know all of them.
    /// </summary>
    private bool goOn()
    {
        var unknown = i.d.db.Keys("Civilizations").Where(name => new CivilizationTerms(i, name) is { exists: true, isKnown: false }).ToList();
        if (unknown.Count > 0) activeIndex = CivilizationTerms.NumberOf(unknown.MinBy(distance));
        return unknown.Count > 0;

        int distance(string name) => new CivilizationTerms(i, name) switch { { isBeingLearned: true } => 0, { isWithinReach: true } => 1, { isOpen: true } => 2, _ => 3 };
    }

    public override void updateUI()
    {
        var terms = this.terms;
        if (!terms.exists) return;
        describe();
        civDesc.Value = u.getCivilizationDescByID(activeIndex) + (terms.isKnown ? u.getGreenText(" " + i.lng.getText("Evolved")) : "");
        // Only the description is drawn, because the green "Evolved" couldn't be read on the dark header. "civEvolved" shows that word below the header.
        civDesc.Instead = u.getCivilizationDescByID(activeIndex);
        civEvolved.Object.Active = terms.isKnown;
        show(civNeeds, "CivilizationNeeds", u.getCivilizationNeedsByID(activeIndex));

        upgradingUI.Active = terms.isBeingLearned;
        upgradeNeedUI.Active = !terms.isOpen || !terms.isKnown && !terms.isRunning;
        if (upgradingUI.Active)
        {
            u.showCountdown(upgradingCountdown, terms.left);
            finishPrice.Value = u.getNumberText(i.calcTimeToGem(terms.left));
            upgradingBar.Fill = u.getCivilizationProcessByID(activeIndex);
        }
        if (!upgradeNeedUI.Active) return;
        requireCivRes.Show(u.getResourceIcon("civilizationRes"), u.getResourceShowName("civilizationRes") + " " + u.getCivilizationPriceByID(activeIndex),
            u.getCurrentCivilizationRes(), terms.canPay, u.getEarnedIn(("civilizationRes", terms.price)));
        requireLab.Show(u.getBuildingSprite("EvolutionLab", terms.labLv), u.getBuildingNameByType("EvolutionLab") + " Lv. " + terms.labLv,
            "Lv. " + i.d.db.Int("buildings", "evolutionLabLv"), terms.hasLab);
        evolveTime.Value = u.getReadableCountdownText(terms.seconds * 1000);
        evolveButton.Allow(terms.met);
        evolveButton.Active = terms.hasLab;
        labButton.Active = !terms.hasLab;
        if (labButton.Active) labButtonTitle.Value = lab is null ? i.lng.getText("BtnBuild") : i.lng.getText("BuildingUpgrade").Replace("[1]", u.getBuildingNameByType("EvolutionLab"));
    }

    /// <summary>Opens the screen for the lab's next level, or the shop if there is no lab yet.</summary>
    public virtual void upgradeLab()
    {
        if (lab is null) u.offer("EvolutionLab");
        else u.openUpgrade(lab.buildingID);
    }

    private Building lab => u.evolutionLabObj?.Get<Building>();

    /// <summary>Offers to finish the research at once, in exchange for gems.</summary>
    public virtual void finishNow()
    {
        if (terms.exists) i.gemRequestFinishCivilizationUpgrading(activeIndex, i.lng.getText("GemRequestCiv"));
    }

    private void describe()
    {
        if (described == activeIndex) return;
        described = activeIndex;
        civIcon.SpriteName = u.getCivilizationKeyNameByID(activeIndex);
        civTitle.Value = u.getCivilizationNameByID(activeIndex);
        show(civBonus, null, u.getCivilizationBonusByID(activeIndex));
        show(civOpens, u.getCivilizationBonusByID(activeIndex) == "" && !u.opensBuildings(activeIndex) ? "CivilizationLeads" : "CivilizationOpens", u.getCivilizationOpensByID(activeIndex));
    }

    private void show(Text line, string key, string content)
    {
        line.Object.Active = content != "";
        line.Value = key is null ? content : i.lng.getText(key).Replace("[1]", content);
    }
}

/// <summary>The button that makes the people start to learn the civilization on the screen.</summary>
public class BtnDoEvolve : GameBehaviour, IPointerDown
{
    public virtual void OnPointerDown(PointerEvent pointer)
    {
        var index = u.ctlCivilizationUI.activeIndex;
        if (u.ctlCivilizationUI.terms.met) u.evolutionLabObj?.Get<EvolutionLab>()?.evolve(index);
        i.analysisEvent("CivEvole" + index, "", "", 1);
    }
}
