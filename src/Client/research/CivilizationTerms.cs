using System.Globalization;

namespace Quorvel.Client;

/// <summary>
/// What it takes to learn a civilization, and whether the player has all of that. The screen shows these figures, and the code that
/// unlocks and teaches the civilization uses them, too.
/// </summary>
public readonly struct CivilizationTerms(DataEngine i, string name)
{
    private static readonly NumberedNames names = new("civilization");

    private readonly XSONObject row = i.d.db.At("Civilizations", name), record = i.d.db.At("civilizations", name);

    public CivilizationTerms(DataEngine i, int number) : this(i, NameOf(number)) { }

    /// <summary>Whether both the tables and the player's city have this civilization.</summary>
    public bool exists => row is not null && record is not null;

    public bool isOpen => record.Int("unlocked") == 1;
    public bool isRunning => record.Flag("upgrading");
    public bool isKnown => record.Int("curStat") == 1;

    public bool isBeingLearned => isOpen && !isKnown && isRunning;

    /// <summary>How many more milliseconds the people need to learn the civilization.</summary>
    public long left => record.Long("upgradeUntil") - i.d.serverTime;

    /// <summary>The price in civilization points, which the evolution lab makes.</summary>
    public long price => row.Long("civilizationRes");

    /// <summary>How long it takes to learn, with the king's bonus.</summary>
    public long seconds => Round.ToLong(row.Long("time") * i.bm.getKingEvolveTimeBuff());

    public int labLv => row.Int("evolutionLabLv");

    /// <summary>The numbers of the civilizations that must be known first, with a "$" between them.</summary>
    public string before => row.Text("preID");

    public bool canPay => i.held("civilizationRes") >= price;
    public bool hasLab => i.d.db.Int("buildings", "evolutionLabLv") >= labLv;

    /// <summary>
    /// Whether the lab's level is high enough and the civilization is unlocked. A civilization is unlocked only after the earlier ones are known.
    /// </summary>
    public bool isWithinReach => isOpen && hasLab;

    public bool hasBefore
    {
        get
        {
            var numbers = before.AsSpan();
            foreach (var part in numbers.Split('$'))
                if (!numbers[part].IsEmpty && !(int.TryParse(numbers[part], CultureInfo.InvariantCulture, out var number) && new CivilizationTerms(i, number).isKnown)) return false;
            return true;
        }
    }

    /// <summary>Whether the people can begin to learn it now.</summary>
    public bool met => exists && isOpen && !isRunning && !isKnown && hasLab && canPay;

    public static string NameOf(int number) => names[number];

    /// <summary>The number in a civilization's key. Texts and screens use only this number.</summary>
    public static string NumberOf(string name) => name["civilization".Length..];
}
