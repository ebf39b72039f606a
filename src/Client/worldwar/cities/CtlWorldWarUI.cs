using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>
/// The war over the world's cities: lists of them, with twenty on a page, next to a map of the world. The game sets the volatile flags below
/// on any thread, and the screen clears each of them when it has shown the change.
/// </summary>
public partial class CtlWorldWarUI : GameBehaviour
{
    /// <summary>
    /// How many seconds the game waits between two requests for changed cities ("turtleTickMax"), while this screen is open and while it is
    /// closed. The first value has no effect, because the open screen sends these requests itself, at its own pace.
    /// </summary>
    private const float Watching = 30, Resting = 200;

    /// <summary>
    /// In milliseconds: the time between two updates of the cities, the time from opening the screen to the first of these updates, and the
    /// time between two updates of the countdown to the election.
    /// </summary>
    private const long Refresh = 20_000, FirstRefresh = 10_000, Fast = 200;

    /// <summary>Set when the session's first answer about the cities has been merged.</summary>
    public volatile bool initDataReceieved;

    /// <summary>Set when cities have new records.</summary>
    public volatile bool dyPointerUpdate;

    public volatile bool playerRankDataReceieved, brotherhoodRankDataReceieved;

    /// <summary>
    /// When the next updates are due, in server time. If an army leaves or comes home, the update of the cities ("nextUpdateTime") is due at once.
    /// </summary>
    public long nextFastUpdateTime, nextSlowUpdateTime, nextUpdateTime, nextRankRefresh;

    /// <summary>Whether each of the two explanations has been shown. They scroll across the screen once a session.</summary>
    public bool helpNoticed1, helpNoticed2;

    [Scene("homelandTab/homelandIcon")] public Image homelandIconImage;
    [Scene("homelandTab/homelandTitle")] public Text homelandTitleText;
    [Scene("electionCountdown")] public Text electionCountdownText;
    [Scene] public SceneObject wwBuff;
    [Scene("wwBuffNr")] public Text wwBuffNrText;
    [Scene("playerRankList")] public List<CtlWWRankPlayerItem> playerRankItemList;
    [Scene("brotherhoodRankList")] public List<CtlWWRankBrotherhoodItem> brotherhoodRankItemList;
    [Scene] public SceneObject broOccupiedUI, citiesPage, searchNationUI, noPlayerRank, noBroRank;
    [Scene("broOccupiedUI")] public CtlWWBroOccupied ctlWWBroOccupied;

    /// <summary>Holds the pages of the card next to the map, and shows one of them at a time.</summary>
    [Scene("sheet")] public CtlMutexContainer sheet;

    private bool hasAsked;
    private float shownBuff = -1;

    private long now => i.d.serverTime;

    public virtual void initVars()
    {
        if (!hasAsked)
        {
            hasAsked = true;
            u.waiting = true;
            i.queryTargetCities();
        }
        homelandIconImage.Sprite = u.getPlayerNationImage();
        homeNation = homelandTitleText.Value = u.getPlayerNation();
        locationKey = i.getLocationKey();
        (nextSlowUpdateTime, nextFastUpdateTime, nextUpdateTime, nextRankRefresh) = (now + Second, now + Fast, now + FirstRefresh, now + Second);
        shownBuff = -1;
    }

    public override void OnEnabled()
    {
        initVars();
        openMap();
        showCities();
        setOccupiedPageVars();
        i.turtleTickMax = Watching;
        tellElection();
        tellBuff();
        fillRanks();
    }

    public override void OnDisabled()
    {
        closeMap();
        resetTurtleTickMax();
    }

    public virtual void resetTurtleTickMax() => i.turtleTickMax = Resting;

    public override void OnFixedStep()
    {
        if (initDataReceieved) takeFirstCities();
        if (playerRankDataReceieved)
        {
            playerRankDataReceieved = false;
            fillPlayerRankContainer();
        }
        if (brotherhoodRankDataReceieved)
        {
            brotherhoodRankDataReceieved = false;
            fillBrotherhoodRankContainer();
        }
        if (IsDue(ref nextFastUpdateTime, Fast)) tellElection();
        if (IsDue(ref nextSlowUpdateTime, Second)) tellBuff();
        if (IsDue(ref nextUpdateTime, Refresh)) i.Run(i.checkUnvalidCitiesData(Row.Of(("updateRank", true))));
        if (IsDue(ref nextRankRefresh, Second)) fillRanks();
        if (dyPointerUpdate) takeNewCities();
        map.Time = now;
    }

    public virtual void fillPlayerRankContainer()
    {
        for (var at = 0; at < playerRankItemList.Count; at++) show(playerRankItemList[at], at, i.wwPlayerRankArray);
        noPlayerRank.Active = i.wwPlayerRankArray.list.Count == 0;
    }

    public virtual void fillBrotherhoodRankContainer()
    {
        for (var at = 0; at < brotherhoodRankItemList.Count; at++)
        {
            brotherhoodRankItemList[at].allowShow = at < i.wwBrotherhoodRankArray.list.Count;
            show(brotherhoodRankItemList[at], at, i.wwBrotherhoodRankArray);
        }
        noBroRank.Active = i.wwBrotherhoodRankArray.list.Count == 0;
    }

    /// <summary>Shows the cities on the card again, in place of another page.</summary>
    public virtual void showCities()
    {
        var wasOnMap = broOccupiedUI.Active;
        showPage(citiesPage);
        if (wasOnMap) showOnMap();
    }

    /// <summary>Leads from any other page of the card back to the cities, and from there back to where the player came from.</summary>
    public void stepBack()
    {
        if (citiesPage.Active) u.leavePopupUI();
        else showCities();
    }

    public void showPage(SceneObject page)
    {
        uncover();
        sheet.setActiveChild(page);
    }

    /// <summary>Closes the windows over the card and the map.</summary>
    public void uncover() => searchNationUI.Active = u.wwPreDeployUI.Active = false;

    /// <summary>Shows the cities of one of the leading brotherhoods.</summary>
    public void showOccupied(XSONObject cities, string brotherhood)
    {
        ctlWWBroOccupied.activeDS = cities;
        ctlWWBroOccupied.title.Value = brotherhood;
        showPage(broOccupiedUI);
        showOnMap();
        if (cities.Count > 0) glideTo(cities[0].str);
    }

    private static void show(WarRankRow row, int at, XSONObject places)
    {
        (row.index, row.allowUpdate) = (at, true);
        row.Object.Active = at < places.list.Count;
    }

    private void fillRanks()
    {
        fillPlayerRankContainer();
        fillBrotherhoodRankContainer();
    }

    private void takeFirstCities()
    {
        initDataReceieved = false;
        if (i.d.db["citiesCache"]["occupied"] is { Count: > 0 }) setOccupiedPageVars();
        else setNearbyPageVars();
        explain("NationWarHelp2", ref helpNoticed2);
        u.waiting = false;
        u.waitUI?.Active = false;
        u.ctlNoticeUI.startNotice("n38");
    }

    private void takeNewCities()
    {
        dyPointerUpdate = false;
        refreshCities();
        if (ownHaveChanged) addOwnCities();
        showOnMap();
        explain("NationWarHelp1", ref helpNoticed1);
    }

    private void explain(string key, ref bool done)
    {
        if (done) return;
        done = true;
        i.hpm?.toast(i.lng.getText(key), key, 2);
    }

    private void tellElection() => electionCountdownText.Value = u.getCouncilElectionCountdown();

    private void tellBuff()
    {
        wwBuff.Active = i.isBrotherhoodInCouncil();
        if (!wwBuff.Active || shownBuff == i.bm.getWorldWarBuff()) return;
        shownBuff = i.bm.getWorldWarBuff();
        wwBuffNrText.Value = u.getCouncilWWBuffDesc();
    }

    private bool IsDue(ref long next, long period)
    {
        if (now <= next) return false;
        next = now + period;
        return true;
    }
}
