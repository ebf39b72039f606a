using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>
/// Shows the fight for one of the world's cities: the fighters and what their points are worth, the garrison, and the player's own soldiers
/// there. From here the player sends more soldiers.
/// </summary>
public class CtlWWBattlePreUI : GameBehaviour
{
    private const int UsualOwners = 3;
    private const float FastCycle = 0.2f;

    /// <summary>Where the list of fighters begins when it is below the hint or below the guards, and the height of everything under the list.</summary>
    private const float BelowHint = 106, BelowGuards = 132, Foot = 104;

    public string ucid = "";

    /// <summary>The city in the world's table, and its live record.</summary>
    public XSONObject staPointer, dynPointer;

    public int star;

    /// <summary>In server time. Soldiers can be sent from the end of the city's protection until the end of its attack window.</summary>
    public long protectUntil, deployStart, deployEnd;

    public float timer, fastTimer, randomCycle;

    /// <summary>The city's stars and the price of the march, as they were when the screen opened: "st", "tsCost" and "tsCostText".</summary>
    public XSONObject cacheData = XSONObject.obj;

    [Scene] public Text cityName;
    [Scene("hint")] public Text hintText;
    [Scene("battleList")] public List<CtlWWBattleItem> battleItemList;
    [Scene] public SceneObject fighterTitles, noFighters, noFightYet, noAttackers, firstAttacker;
    [Scene] public CtlWWDefenseItem defense;
    [Scene] public CtlWWGuardsItem guards;
    [Scene] public SceneObject ranking, killHint, closing;
    [Scene] public Text closingTime;
    [Scene] public ReasonSign deployReason;
    [Scene] public SceneObject deployButton;
    [Scene("deployButton")] public BtnWWOpenDeployUI btnWWOpenDeployUI;
    [Scene("deployButtonTitle")] public Text deployButtonTitleText;
    [Scene("deployButtonCountdown")] public Text deployButtonCountdownText;
    [Scene] public Text tsNumber;
    [Scene] public Image tsCheck;
    [Scene] public SceneObject fight, battleHistoryUI, noHistory;
    [Scene("battleHistoryList")] public List<CtlWWBattleHistoryItem> battleHistoryItemList;
    [Scene("battleWaitList")] public List<CtlWWBattleWaitItem> battleWaitItemList;
    [Scene] public ScrollView fighters, battles;

    private readonly CityCountdown countdown = new(), closingCountdown = new();
    private XSONObject shownArmies;

    private XSONObject rules => i.d.db.At("gameSettings", "worldWarSettings");

    public override void OnEnabled()
    {
        if (randomCycle == 0) randomCycle = 0.7f + 0.3f * i.random.NextSingle();
        showFight();
        countdown.Forget();
        closingCountdown.Forget();
        (dynPointer, staPointer) = (i.cityXSON.At(ucid), i.cityData.At(ucid));
        star = staPointer.Int("st");
        protectUntil = dynPointer.Long("pu2");
        cityName.Value = u.getCityName(ucid);
        var (places, prizes) = (i.lng.getText("CityMaxPlayer").Replace("[1]", mostOwners().ToString()), i.lng.getText("WWParticipateNotice"));
        hintText.Value = places + " " + prizes;
        // In Arabic, each of the two sentences has its own line.
        hintText.Instead = i.lng.isArabic ? places + "\n" + prizes : null;
        var cost = i.getCityDeployTS(ucid);
        cacheData.Set(("st", star), ("tsCost", cost), ("tsCostText", u.getNumberText(cost)));
        btnWWOpenDeployUI.ucid = defense.ucid = guards.ucid = ucid;
        showDefenders();
        updateUI();
        fighters.VerticalPosition = 1;
        updateSec();
        // Others may have fought here since the last update.
        i.renewCities();
    }

    /// <summary>
    /// When the war's screen closes, this window closes, too, so that the player finds the lists of cities when he opens that screen again.
    /// </summary>
    public override void OnDisabled() => Object.Active = u.wwDeployUI.Active = false;

    public override void OnFrame()
    {
        var passed = Stage.Clock.TrueStep;
        if (timer < randomCycle) timer += passed;
        else
        {
            updateSec();
            timer = 0;
        }
        if (fastTimer < FastCycle) fastTimer += passed;
        else
        {
            updateFrame();
            fastTimer = 0;
        }
    }

    /// <summary>
    /// Lists the fighters: first the player, then the others, best first. The number of rows is fixed, so the last fighters may be missing.
    /// </summary>
    public virtual void updateUI()
    {
        var scores = dynPointer.At("battleScore");
        var ranked = scores?.keys.ToList() ?? [];
        IDValueComparer.values = ranked.ToDictionary(id => id, id => (int)Math.Min(int.MaxValue, scores[id].Long("score")));
        ranked.Sort(new IDValueComparer());
        var own = ranked.IndexOf(i.getUUID());
        var shown = Enumerable.Range(0, ranked.Count).OrderByDescending(at => at == own).ToList();
        for (var at = 0; at < battleItemList.Count; at++)
        {
            var row = battleItemList[at];
            if (at >= shown.Count)
            {
                row.Object.Active = false;
                continue;
            }
            (row.ucid, row.attackerID, row.rankIndex) = (ucid, ranked[shown[at]], shown[at] + 1);
            row.show();
        }
        fighterTitles.Active = ranked.Count > 0;
        explainEmptyList();
    }

    private void explainEmptyList()
    {
        var (isEmpty, holds, waits) = (!fighterTitles.Active, i.isCityOwner(ucid), guards.Object.Active);
        (noFighters.Active, noFightYet.Active) = (isEmpty && !holds && !waits, isEmpty && !holds && waits);
        firstAttacker.Active = isEmpty && i.isUnderAttack(dynPointer);
        noAttackers.Active = isEmpty && holds && !firstAttacker.Active;
        if (firstAttacker.Active) firstAttacker.GetInChildren<Text>().Value = i.getAttackText(ucid, dynPointer);
    }

    /// <summary>Called about once a second. Shows the city's latest record, or closes the window if the city no longer has one.</summary>
    public virtual void updateSec()
    {
        if (!i.cityXSON.HasField(ucid))
        {
            Object.Active = false;
            return;
        }
        dynPointer = i.cityXSON[ucid];
        var isNew = !ReferenceEquals(defense.dynPointer, dynPointer);
        if (isNew || !ReferenceEquals(shownArmies, i.ownArmies)) showDefenders();
        if (isNew && battleHistoryUI.Active) tellBattles();
        readWindow();
        var isOpen = i.d.serverTime > deployStart && i.d.serverTime <= deployEnd;
        // When the city closes, its record loses all points. The player still sees how the fight has ended.
        if (isNew && isOpen) updateUI();
        deployButtonTitleText.Value = i.lng.getText(!isOpen ? "Waiting" : i.getCityOwnStatus(dynPointer) == 1 ? "Defense" : "BtnAttack");
        deployButton.Allow(isOpen);
        if (isOpen && (i.nobodyLeftIn(ucid) ?? i.nobodyLeaves) is { } lack) deployReason.Say(i.lng.getText(lack));
        else deployReason.SayLack("timeSand", isOpen ? cacheData.Long("tsCost") : 0);
        countdown.Show(u, deployButtonCountdownText, deployStart, deployEnd);
        // The reason covers the countdown on the button.
        closing.Active = isOpen && deployReason.Object.Active;
        killHint.Active = !closing.Active;
        closingCountdown.Show(u, closingTime, deployStart, deployEnd);
        tsNumber.Value = cacheData.Text("tsCostText");
        tsCheck.ShowMet(i.held("timeSand") >= cacheData.Long("tsCost"));
    }

    /// <summary>Shows who still defends the city. If the player has soldiers there, they are shown in place of the hint.</summary>
    private void showDefenders()
    {
        shownArmies = i.ownArmies;
        defense.updateUI();
        guards.updateUI();
        var guarded = guards.units is { Count: > 0 };
        (guards.Object.Active, hintText.Object.Active) = (guarded, !guarded);
        var top = guarded ? BelowGuards : BelowHint;
        ranking.PlaceBox(0, top, ranking.Parent.Width, ranking.Parent.Height - top - Foot, Anchor.Fill);
        explainEmptyList();
    }

    public virtual void updateFrame()
    {
        readWindow();
        countdown.Show(u, deployButtonCountdownText, deployStart, deployEnd);
        closingCountdown.Show(u, closingTime, deployStart, deployEnd);
    }

    /// <summary>Shows the armies that wait and the fights that are over, the newest first.</summary>
    public virtual void showBattleHistory()
    {
        dynPointer = i.cityXSON.At(ucid);
        tellBattles();
        (fight.Active, battleHistoryUI.Active) = (false, true);
        battles.VerticalPosition = 1;
    }

    public void showFight() => (fight.Active, battleHistoryUI.Active) = (true, false);

    private void tellBattles()
    {
        showWait();
        showHistory();
        noHistory.Active = dynPointer.At("battling") is not { Count: > 0 } && dynPointer.At("battleHistory") is not { Count: > 0 };
    }

    public virtual void showWait() => fill(battleWaitItemList, "battling", (row, index) => row.battleIndex = index);

    public virtual void showHistory() => fill(battleHistoryItemList, "battleHistory", (row, index) => row.battleIndex = index);

    private void fill<T>(List<T> rows, string list, Action<T, int> tell) where T : CityRow
    {
        var count = dynPointer.At(list)?.Count ?? 0;
        for (var at = 0; at < rows.Count; at++)
        {
            if (at >= count)
            {
                rows[at].Object.Active = false;
                continue;
            }
            rows[at].ucid = ucid;
            tell(rows[at], count - 1 - at);
            rows[at].show();
        }
    }

    private int mostOwners() => rules is null ? UsualOwners : rules.Int(i.isCityInSpecialList(ucid) ? "specialMaxOwner" : $"cityStar{star}MaxOwner");

    private void readWindow()
    {
        protectUntil = deployStart = dynPointer.Long("pu2");
        deployEnd = deployStart + i.getCityAttackWindowMilli(ucid, star);
    }
}
