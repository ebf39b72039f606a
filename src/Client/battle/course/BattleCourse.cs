namespace Quorvel.Client;

/// <summary>
/// How far the current battle has progressed. The two armies take turns to strike, and at the end each has lost what the report says. The course
/// begins at the time when the server fought the battle, and always ends on time, even if the report arrives late.
/// </summary>
/// <param name="report">The battle's report; null until the server has sent it. Until then, nobody falls.</param>
/// <param name="seen">The part of the battle that has already been shown. The server may set the clock back, but nobody rises from the dead.</param>
public readonly struct BattleCourse(DataEngine i, XSONObject report, float seen = 0)
{
    /// <summary>How many turns a battle has. In each turn, each army strikes once.</summary>
    private const int Strikes = 7;

    /// <summary>How long it takes until a strike has had its full effect, as a part of a turn.</summary>
    private const float Telling = 0.25f;

    /// <summary>The part of the battle that has passed.</summary>
    public float Passed { get; } = report is null ? 0 : Math.Max(seen, PartOf(i.d.db["battles"], report, i.d.serverTime));

    /// <summary>What is left of the player's army, from 1 down to 0.</summary>
    /// <param name="ago">How far to look back, as a part of the battle.</param>
    public float OwnLeft(float ago = 0) => report is null ? 1 : 1 - Struck(Passed - ago, 0.5f) * Math.Min(1, report.Int("attackerLostPercentage") / 100f);

    public float EnemyLeft(float ago = 0) => 1 - Destroyed(ago) / 100;

    /// <summary>The share of the strikes against the player's army that have taken effect by now, from 0 to 1.</summary>
    public float OwnStruck => Struck(Passed, 0.5f);
    public float EnemyStruck => Struck(Passed, 0);

    /// <summary>How many stars the player has won so far. Each is won when enough of the enemy's army has fallen.</summary>
    public int Stars
    {
        get
        {
            var (stars, destroyed) = (0, Destroyed(0));
            while (stars < report?.Int("stars") && destroyed >= i.getStarRate(stars + 1)) stars++;
            return stars;
        }
    }

    private float Destroyed(float ago) => report is null ? 0 : Struck(Passed - ago, 0) * i.getDestroyed(report);

    /// <summary>The share of an army's strikes that have taken effect.</summary>
    /// <param name="turn">When the army strikes in each turn: 0 is the beginning of the turn, and 1 its end.</param>
    private static float Struck(float passed, float turn)
    {
        var turns = passed * Strikes - turn;
        if (turns <= 0) return 0;
        var whole = MathF.Floor(turns);
        return Math.Min(1, (whole + Math.Min(1, (turns - whole) / Telling)) / Strikes);
    }

    private static float PartOf(XSONObject battles, XSONObject report, long now)
    {
        var begin = report.Long("validTimestamp") - battles.Long("matchBattlingTime");
        var length = battles.Long("matchBattlingUntil") - begin;
        return length <= 0 ? 0 : Math.Clamp((now - begin) / (float)length, 0, 1);
    }
}
