using System.Numerics;
using Quorvel.Engine;
using SkiaSharp;

namespace Quorvel.Client;

/// <summary>Here the player orders new soldiers. The screen shows what they cost and, if they can't be trained, why.</summary>
public class CtlTrainUI : LiveView
{
    private static readonly SKColorF Payable = new(0.23f, 0.23f, 0.23f), Short = new(0.8f, 0.23f, 0.23f);

    /// <summary>How many soldiers of each type are ordered, in fields such as "cavalryAmount".</summary>
    public XSONObject trainData;

    /// <summary>The order with its prices.</summary>
    public XSONObject trainCostData;

    /// <summary>Whether the screen trains the army of the real-time arenas, and not the city's.</summary>
    public bool isRTSTrain;

    public bool canTrain;

    /// <summary>Whether the order is too expensive. A press on the button then reduces it to what can be paid for.</summary>
    internal bool isTooDear;

    /// <summary>The soldiers who are already there. The new ones will join them.</summary>
    internal virtual XSONObject units => isRTSTrain ? army["units"] : i.d.db["units"];

    /// <summary>How many places are left for new soldiers.</summary>
    internal virtual long room => army.Long("maxPopulation") - army.Long("currentPopulation");

    /// <summary>The record whose money pays for the soldiers; null if the player pays.</summary>
    protected virtual XSONObject payer => null;

    /// <summary>Whether the player may train soldiers here, and not only look at them.</summary>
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

    /// <summary>
    /// Explains how there can be more soldiers than places: some came home when the camps were already full. That happens only in the city's army.
    /// </summary>
    [Scene(Optional = true)] public Text homecoming;

    /// <summary>How many soldiers of the city's army are at the world's cities and on battle maps.</summary>
    [Scene(Optional = true)] public Text away;

    private bool isCrowded => homecoming is not null && room < 0;

    public override void OnEnabled()
    {
        trainData = XSONObject.obj;
        foreach (var type in Names.Units) trainData.AddField(type + "Amount", 0);
        trainCostData = XSONObject.obj;
        // Asks for the list of arenas, because it says how many soldiers are on battle maps.
        if (away is not null) i.getRTSInitData();
        base.OnEnabled();
    }

    public virtual void resetSliders()
    {
        foreach (var item in trainItems) item.resetSlider();
    }

    /// <summary>
    /// Called when the training button is pressed. Returns true if the order can be trained now. An order that is too expensive is only reduced,
    /// and the second press of a double click then does nothing.
    /// </summary>
    internal bool TakesOrder()
    {
        if (canTrain) return !shrinking.IsSecond(i);
        if (isTooDear && shrinking.Take(i)) OrderPayable();
        return false;
    }

    private void OrderPayable()
    {
        var payable = PayableOrder(trainData.list.Sum(amount => amount.GetNumber()));
        if (payable.Sum() < 1) return;
        foreach (var (at, item) in trainItems.Index()) item.Order(payable[at]);
    }

    /// <summary>How many soldiers of each type the player can pay for if his whole order is too expensive. Each type gets the same share of what he wanted.</summary>
    private List<int> PayableOrder(long wanted)
    {
        var enough = u.getEnough(wanted, "money", trainCostData, payer);
        var payable = trainItems.ConvertAll(item => (int)(ordered(item) * enough / wanted));
        // Rounding down may leave nobody. The cheapest soldier can still be paid for.
        if (enough > 0 && payable.Sum() == 0) payable[trainItems.IndexOf(trainItems.Where(item => ordered(item) > 0).MinBy(priceOfOne))] = 1;
        return payable;

        long ordered(CtlTrainItem item) => trainData.Long(item.unitType + "Amount");
        long priceOfOne(CtlTrainItem item) => trainCostData.Long(item.unitType + "ResourceCost") / ordered(item);
    }

    /// <summary>Shows the order's price, and whether the player can pay it. This may change while he chooses, because his stores grow.</summary>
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
        if (reduced) timeSandNumberDeleteLine.Resize(new Vector2(Math.Min(original.PreferredWidth, original.Object.Width) + 4, timeSandNumberDeleteLine.Height));

        // Full camps are shown even before any soldiers are chosen: they are the reason why nobody can be trained.
        // The spaces around the slash let the two numbers go on separate lines.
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

    /// <summary>How full the camps are. Soldiers who come home may need more places than there are.</summary>
    protected virtual string fullness => u.getNumberText(army.Long("currentPopulation")) + "/" + u.getNumberText(army.Long("maxPopulation"));

    /// <summary>The text for full camps. A player without any camp reads the guide's advice to build one.</summary>
    protected virtual string noRoom => army.Long("maxPopulation") == 0 ? "task1Name" : "TrainFull";

    /// <summary>The text that says why the order can't be trained.</summary>
    protected virtual string hindrance(long wanted) =>
        isCrowded ? i.lng.getText("TrainCrowded").Replace("[1]", u.getNumberText(-room))
        : room <= 0 ? i.lng.getText(noRoom)
        : !trainCostData.Flag("populationCheck") ? i.lng.getText("TrainTooMany")
        : wanted == 0 ? i.lng.getText("TrainWhom")
        : u.getEnoughText(PayableOrder(wanted).Sum());

    protected virtual void price() => i.getTrainCost(trainData, trainCostData, isRTSTrain);

    internal static void Show(Text number, Image sign, string amount, bool enough)
    {
        number.Value = amount;
        number.Color = enough ? Payable : Short;
        sign.ShowMet(enough);
    }
}
