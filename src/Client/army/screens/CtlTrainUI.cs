using System.Numerics;
using Quorvel.Engine;
using SkiaSharp;

namespace Quorvel.Client;

/// <summary>Soldiers to be trained: the order, what it costs, and whether the player can have them.</summary>
public class CtlTrainUI : LiveView
{
    private static readonly SKColorF Payable = new(0.23f, 0.23f, 0.23f), Short = new(0.8f, 0.23f, 0.23f);

    /// <summary>The number of each type, by its name with "Amount" behind it.</summary>
    public XSONObject trainData;

    /// <summary>The same with its prices.</summary>
    public XSONObject trainCostData;

    /// <summary>Trains the army of the real-time arenas.</summary>
    public bool isRTSTrain;

    public bool canTrain;

    /// <summary>The order costs more than there is: a press orders what can be paid.</summary>
    internal bool isTooDear;

    /// <summary>The soldiers that the new ones join.</summary>
    internal virtual XSONObject units => isRTSTrain ? army["units"] : i.d.db["units"];

    /// <summary>How many places are left for them.</summary>
    internal virtual long room => army.Long("maxPopulation") - army.Long("currentPopulation");

    /// <summary>Whose purse pays; null for the player's own.</summary>
    protected virtual XSONObject payer => null;

    /// <summary>Whoever looks may also train.</summary>
    protected virtual bool mayTrain => true;

    private OnePress shrinking;

    private XSONObject army => isRTSTrain ? i.d.db["playerInfo"]["rts"] : i.d.db["playerInfo"];

    [Scene("resNumber")] public Text resNumberText;
    [Scene("resCheckSign")] public Image resCheckSignImage;
    [Scene("timeSandIcon")] public Image timeSandIconImage;
    [Scene("timeSandCheckSign")] public Image timeSandCheckSignImage;
    [Scene("timeSandNumberOriginal")] public Text timeSandNumberOriginalText;
    [Scene("timeSandFinal")] public Text timeSandNumberFinalText;
    [Scene] public SceneObject timeSandNumberDeleteLine;
    [Scene("populationNumber")] public Text populationNumberText;
    [Scene("populationCheckSign")] public Image populationCheckSignImage;
    [Scene("btnTrainTitle")] public Text btnTrainTitleText;
    [Scene("btnFinishTitle")] public Text btnFinishTitleText;
    [Scene] public List<CtlTrainItem> trainItems;
    [Scene] public ReasonSign trainReason;

    /// <summary>Why more soldiers may be at home than the camps hold: only the city's army comes back from anywhere.</summary>
    [Scene(Optional = true)] public Text homecoming;

    /// <summary>How many of the city's army are at the world's cities and on battle maps.</summary>
    [Scene(Optional = true)] public Text away;

    private bool isCrowded => homecoming is not null && room < 0;

    public override void OnEnabled()
    {
        trainData = XSONObject.obj;
        foreach (var type in Names.Units) trainData.AddField(type + "Amount", 0);
        trainCostData = XSONObject.obj;
        // The list of arenas tells who is there.
        if (away is not null) i.getRTSInitData();
        base.OnEnabled();
    }

    public virtual void resetSliders()
    {
        foreach (var item in trainItems) item.resetSlider();
    }

    /// <summary>
    /// A press on the button: true when it trains what was ordered. An order that is too dear only shrinks, and the second half of that press pays nothing.
    /// </summary>
    internal bool TakesOrder()
    {
        if (canTrain) return !shrinking.IsSecond(i);
        if (isTooDear && shrinking.Take(i)) OrderPayable();
        return false;
    }

    /// <summary>Shrinks the order to what can be paid; if that is nobody, it stays and says so.</summary>
    private void OrderPayable()
    {
        var wanted = trainData.list.Sum(amount => amount.GetNumber());
        var enough = u.getEnough(wanted, "money", trainCostData, payer);
        if (enough < 1) return;
        foreach (var item in trainItems) item.Order((int)(trainData.Long(item.unitType + "Amount") * enough / wanted));
    }

    /// <summary>What the player owns grows while he thinks.</summary>
    public override void updateUI()
    {
        price();
        var cost = trainCostData;
        Show(resNumberText, resCheckSignImage, cost.Text("totalResourceCostStr"), cost.Flag("resourceCheck"));

        var reduced = cost.Flag("TSTrainBuffValid") && cost.Long("totalTimeSandCostOriginal") > 0;
        timeSandNumberFinalText.Object.Active = timeSandNumberDeleteLine.Active = reduced;
        timeSandIconImage.Sprite = reduced && i.bm.getTSTrainBuff() == 0 ? u.getSprite("frozenHourglass") : u.getResourceIcon("timeSand");
        if (reduced) (timeSandNumberFinalText.Value, timeSandNumberFinalText.Color) = (cost.Text("totalTimeSandCostStr"), cost.Flag("timeSandCheck") ? Payable : Short);
        var original = timeSandNumberOriginalText;
        Show(original, timeSandCheckSignImage, cost.Text(reduced ? "totalTimeSandCostOriginalStr" : "totalTimeSandCostStr"), cost.Flag("timeSandCheck"));
        // The line through the old price is as long as that.
        if (reduced) timeSandNumberDeleteLine.Resize(new Vector2(Math.Min(original.PreferredWidth, original.Object.Width) + 4, timeSandNumberDeleteLine.Height));

        // A full camp is why nobody can be trained, even before anybody is chosen.
        // Its two numbers may stand below one another, but none is torn apart.
        Show(populationNumberText, populationCheckSignImage, (room > 0 ? cost.Text("totalPopulationCostStr") : fullness).Replace("/", " / "), cost.Flag("populationCheck") && room > 0);
        var wanted = trainData.list.Sum(amount => amount.GetNumber());
        canTrain = cost.Flag("resourceCheck") && cost.Flag("timeSandCheck") && cost.Flag("populationCheck") && wanted > 0 && mayTrain;
        isTooDear = !canTrain && mayTrain && wanted > 0 && cost.Flag("populationCheck");
        trainReason.Say(canTrain ? null : hindrance(wanted));
        homecoming?.Object.Active = isCrowded;
        if (away is null) return;
        i.renewDistantArmies();
        var absent = i.countSoldiersAway();
        away.Object.Active = absent > 0 && !isCrowded;
        if (away.Object.Active) away.Value = i.lng.getText("SoldiersAway").Replace("[1]", u.getNumberText(absent));
    }

    /// <summary>What full camps show: soldiers who come home may be more than they hold.</summary>
    protected virtual string fullness => u.getNumberText(army.Long("currentPopulation")) + "/" + u.getNumberText(army.Long("maxPopulation"));

    /// <summary>The text for camps without room. Whoever has none reads what the guide says: to build one.</summary>
    protected virtual string noRoom => army.Long("maxPopulation") == 0 ? "task1Name" : "TrainFull";

    /// <summary>Why nobody can be trained.</summary>
    protected virtual string hindrance(long wanted) =>
        isCrowded ? i.lng.getText("TrainCrowded").Replace("[1]", u.getNumberText(-room))
        : room <= 0 ? i.lng.getText(noRoom)
        : !trainCostData.Flag("populationCheck") ? i.lng.getText("TrainTooMany")
        : wanted == 0 ? i.lng.getText("TrainWhom")
        : u.getEnoughText(wanted, "money", trainCostData, payer);

    protected virtual void price() => i.getTrainCost(trainData, trainCostData, isRTSTrain);

    internal static void Show(Text number, Image sign, string amount, bool enough)
    {
        number.Value = amount;
        number.Color = enough ? Payable : Short;
        sign.ShowMet(enough);
    }
}
