namespace Quorvel.Client;

/// <summary>
/// A building in the city, and the work that it does. Its record is in the player database under its id. Each type of building is a class of its own.
/// </summary>
public abstract partial class Building : GameBehaviour
{
    /// <summary>Counts seconds. When enough have passed, the building does its work, and the count starts again.</summary>
    public float timer;

    public string buildingID;

    /// <summary>Whether the building has been placed in the city. Until then, it does nothing.</summary>
    public bool b;

    private static readonly NumberedNames levels = new("lv");

    private string typeName;

    protected string type => typeName ??= GetType().Name;
    protected XSONObject buildings => i.d.db["buildings"];
    protected XSONObject player => i.d.db["playerInfo"];
    protected XSONObject record => buildings[buildingID];

    /// <summary>The text below the building that says what it is doing, apart from its upgrade; null if there is nothing to say.</summary>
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

    /// <summary>Whether the player is moving the building and hasn't confirmed its new place yet.</summary>
    private bool isHeld => Get<CtlBuildingAnimation>() is { isMoving: true };

    /// <summary>The work that the building does by itself.</summary>
    public virtual void timerUpdate() { }

    /// <summary>Advances a timer. Returns true each time the given number of seconds has passed. These are real seconds, even in slow motion.</summary>
    protected bool isDue(ref float timer, float seconds)
    {
        timer += Stage.Clock.TrueStep;
        if (timer < seconds) return false;
        timer -= seconds;
        return true;
    }

    /// <summary>
    /// What the building earns each time it does its work. The table's amount for its level is paid out in the given number of parts, each with a bonus.
    /// </summary>
    protected long output(int parts, float buff) => Round.ToLong(levelRow(record.Int("lv")).Long("auto") / parts * (1 + buff));

    protected void showIncome(string resource, int pieces = 1) => Get<CtlBuildingAnimation>()?.showIncome(resource, pieces);

    /// <summary>The table's row for a level of this building; null beyond the highest level.</summary>
    protected XSONObject levelRow(int lv) => i.d.db.At("Buildings", type, levels[lv]);

    protected string counter(string ending) => counter(type, ending);

    /// <summary>The name of a field about all buildings of a type: "bankNr" is the number of banks, "bankLv" their highest level.</summary>
    public static string counter(string type, string ending) => char.ToLowerInvariant(type[0]) + type[1..] + ending;
}
