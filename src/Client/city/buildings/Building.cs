namespace Quorvel.Client;

/// <summary>
/// A building of the city at work. Its record is in the player database under its id; each type adds what only that type does.
/// </summary>
public abstract partial class Building : GameBehaviour
{
    /// <summary>Counts seconds. When enough have passed, the building does its work, and the count starts again.</summary>
    public float timer;

    public string buildingID;

    /// <summary>The building has been placed in the city. Until then it does nothing.</summary>
    public bool b;

    private static readonly NumberedNames levels = new("lv");

    private string typeName;

    protected string type => typeName ??= GetType().Name;
    protected XSONObject buildings => i.d.db["buildings"];
    protected XSONObject player => i.d.db["playerInfo"];
    protected XSONObject record => buildings[buildingID];

    /// <summary>What the building is doing besides its upgrade, in words that the city shows; null if it is doing nothing.</summary>
    public virtual string workText => null;

    /// <summary>Milliseconds until the work in <see cref="workText"/> is done.</summary>
    public virtual long workLeft => 0;

    /// <summary>How much of the work in <see cref="workText"/> is done, as a share.</summary>
    public virtual float workProcess => 1;

    public override void OnFrame()
    {
        if (!b || record is null) return;
        remitUpdate();
        timerUpdate();
    }

    public virtual void remitUpdate()
    {
        if (!i.disablePositionDetect && !isHeld) checkPosition();
        checkUpgrade();
    }

    /// <summary>The player is moving the building, and hasn't confirmed its new place yet.</summary>
    private bool isHeld => Get<CtlBuildingAnimation>() is { isMoving: true };

    /// <summary>The work that the building does by itself.</summary>
    public virtual void timerUpdate() { }

    /// <summary>Advances a timer. True each time the given number of seconds has passed, at whatever speed the game runs.</summary>
    protected bool isDue(ref float timer, float seconds)
    {
        timer += Stage.Clock.TrueStep;
        if (timer < seconds) return false;
        timer -= seconds;
        return true;
    }

    /// <summary>What the building makes each time: the table's amount for its level, divided by a number of parts, plus a bonus.</summary>
    protected long output(int parts, float buff) => Round.ToLong(levelRow(record.Int("lv")).Long("auto") / parts * (1 + buff));

    /// <summary>Lets the player see that the building has earned something.</summary>
    protected void showIncome(string resource, int pieces = 1) => Get<CtlBuildingAnimation>()?.showIncome(resource, pieces);

    /// <summary>What the tables say of a level; null beyond the highest.</summary>
    protected XSONObject levelRow(int lv) => i.d.db.At("Buildings", type, levels[lv]);

    protected string counter(string ending) => counter(type, ending);

    /// <summary>The field in which the city counts buildings of a type: "bankNr" is the number of banks, "bankLv" their highest level.</summary>
    public static string counter(string type, string ending) => char.ToLowerInvariant(type[0]) + type[1..] + ending;
}
