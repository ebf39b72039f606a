using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>
/// The player chooses the soldiers who march to a city, to attack it or to help defend it. His choice is kept in a copy of his army. There,
/// "own" is how many soldiers of a type he has chosen.
/// </summary>
public partial class CtlWWDeployUI : GameBehaviour
{
    private const float CountdownCycle = 0.2f;

    /// <summary>The heights of the line between the city and the rows, of one row, and of everything below the rows.</summary>
    private const float Head = 28, Row = 52, Foot = 76;

    public string ucid = "";

    /// <summary>The copy of the player's army that holds his choice. Like his database, it has a field "units".</summary>
    public XSONObject tmpUnits;

    /// <summary>The player's own army.</summary>
    public XSONObject pointer;

    /// <summary>Soldiers can be sent from the end of the city's protection until the end of its attack window. All three times are in server time.</summary>
    public long protectUntil, deployStart, deployEnd;

    /// <summary>The city's stars, as <see cref="XSONObject.Encode(long)"/> masks them.</summary>
    public long stx;

    [Scene] public Text title, troopNotice;
    [Scene("unitRows")] public List<CtlWWDeployUnit> unitRows;
    [Scene] public SceneObject deployButton;
    [Scene] public ReasonSign deployReason;
    [Scene("deployButtonTitle")] public Text deployButtonTitleText;
    [Scene("deployButtonCountdown")] public Text deployButtonCountdownText;
    [Scene] public Text tsNumber;
    [Scene] public Image tsCheck;

    /// <summary>The city with the soldiers who defend it, above the rows in which the player chooses his own.</summary>
    [Scene] public SceneObject site;
    [Scene] public Image palace;
    [Scene] public CtlWWDefenseItem defense;

    /// <summary>A bar that compares the strength of the army with that of the garrison. Before an attack, it is shown in place of "troopNotice".</summary>
    [Scene] public SceneObject balance;
    [Scene] public Image ownShare;

    private float timer;
    private (long Cost, float Share) shownCost;

    private int star => XSONObject.Decode(stx);

    public override void OnEnabled()
    {
        armyValue = 0;
        deployMulti = XSONObject.Encode(0);
        illusionUI.Active = false;
        (timer, shownCost) = (CountdownCycle, (-1, -1));
    }

    /// <summary>Prepares the screen for the city <see cref="ucid"/>. No soldiers are chosen yet.</summary>
    public virtual void initVars()
    {
        OnEnabled();
        stx = XSONObject.Encode(i.cityData.At(ucid).Int("st"));
        pointer = i.d.db["units"];
        troopNotice.Value = i.lng.getText("TroopsPlayer") + " " + u.getGreenText(u.getTypedText(u.getPlayerName()));
        tmpUnits = XSONObject.obj.With(("units", XSONObject.obj));
        foreach (var type in Names.Units)
        {
            var chosen = pointer[type].deepClone();
            chosen.Set(("population", i.getCurrentUnitPopulationByType(type)), ("own", 0));
            tmpUnits["units"].AddField(type, chosen);
        }
        foreach (var row in unitRows) row.initSlider();
        showSite();
        i.updateUnitPrice(tmpUnits);
        updateUI();
    }

    public override void OnFrame()
    {
        timer += Stage.Clock.TrueStep;
        updateUI();
    }

    public virtual void updateUI()
    {
        foreach (var row in unitRows) row.Object.Active = i.isUnitTypeUnlocked(row.unitType);
        // The garrison changes if others fight at the city while the player chooses his soldiers.
        if (!ReferenceEquals(defense.dynPointer, i.cityXSON.At(ucid)))
        {
            defense.updateUI();
            showBalance();
        }
        protectUntil = deployStart = i.cityXSON.At(ucid).Long("pu2");
        deployEnd = deployStart + i.getCityAttackWindowMilli(ucid, star);
        var defends = i.isCityOwner(ucid);
        title.Value = i.lng.getText(defends ? "DeployDefense" : "DeployAttack");
        deployButtonTitleText.Value = i.lng.getText(defends ? "Defense" : "Attack");
        if (timer >= CountdownCycle)
        {
            timer = 0;
            u.showClosing(deployButtonCountdownText, deployEnd - i.d.serverTime);
            if ((i.nobodyLeftIn(ucid) ?? i.closedBy(ucid, star) ?? i.nobodyLeaves) is { } reason) deployReason.Say(i.lng.getText(reason));
            else deployReason.SayLack("timeSand", i.getCityDeployTS(ucid));
        }
        if ((i.getCityDeployRawTS(ucid), i.getWWTSBuff()) is var cost && cost != shownCost)
        {
            shownCost = cost;
            tsNumber.Value = u.getCityDeployTS(ucid);
            tsNumber.Instead = cost.Item2 < 1 ? null : u.getNumberText(cost.Item1);
        }
        tsCheck.Sprite = u.getCityDeployTSCheckSprite(ucid);
        deployButton.Allow(i.marchRefusalOf(ucid, star) is null);
    }

    public virtual void OnSliderChange() { }

    public virtual void chooseAll()
    {
        foreach (var row in unitRows)
            if (row.slider.Interactable) row.slider.Value = 1;
    }

    internal void showBalance() => ownShare.Fill = i.getSiegeShare(tmpUnits["units"], defense.units, defense.whole);

    /// <summary>Shows the city in the space above the rows. Locked soldiers have no rows, so newer players have more space there.</summary>
    private void showSite()
    {
        defense.ucid = ucid;
        defense.updateUI();
        palace.SpriteName = "palace" + Math.Max(1, star);
        var (room, rows) = (site.Parent.Size, unitRows.Count(row => i.isUnitTypeUnlocked(row.unitType)));
        var height = room.Y - Head - rows * Row - Foot;
        site.PlaceBox(0, 0, room.X, height, Anchor.Fill);
        foreach (var line in (ReadOnlySpan<SceneObject>)[troopNotice.Object, balance]) line.PlaceBox(0, height + 2, room.X, Head - 4, Anchor.Bottom);
        balance.Active = !i.isCityOwner(ucid);
        troopNotice.Object.Active = !balance.Active;
        showBalance();
        // When all six rows are shown, the space above them is only large enough for the garrison.
        palace.Object.Active = site.Get<Panel>().Enabled = rows < unitRows.Count;
    }

    /// <summary>What the chosen soldiers are worth.</summary>
    /// <param name="allowBuff">If this is 1, their attack is first raised by the council's bonus. Each such call adds the bonus again.</param>
    public virtual int calcDeployValue(XSONObject x, int allowBuff)
    {
        if (allowBuff == 1) i.bm.updateUnitAttack(x);
        return i.calcArmyValue(x);
    }

    /// <summary>Offers illusions to a player who can pay for one; otherwise the army leaves at once.</summary>
    public virtual void deploy()
    {
        muster();
        if (calcDeployValue(tmpUnits, 1) == 0) u.toast(i.lng.getText("DeployMoreHint"), "red");
        else if (allowIllusion()) offerIllusion();
        else
        {
            chooseIllusion(0);
            delopyDo();
        }
    }

    /// <summary>
    /// Leaves out soldiers who are no longer at home, and resets the strength of the others to what the player's soldiers have now. Without
    /// this reset, each press of the button would add the council's bonus again.
    /// </summary>
    private void muster()
    {
        foreach (var type in Names.Units)
        {
            var chosen = tmpUnits["units"][type];
            chosen.Set(("atk", pointer.Long(type, "atk")), ("health", pointer.Long(type, "health")), ("own", Math.Clamp(chosen.Long("own"), 0, Math.Max(0, pointer.Long(type, "own")))));
        }
    }
}
