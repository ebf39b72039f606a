using Quorvel.Client;

namespace Quorvel.Server;

/// <summary>
/// The game's balance: every level, price and reward, made from a few formulas and lists.
/// All of it rests on two curves, a soldier's worth and a building's price; the rest follows from them.
/// </summary>
public static partial class GameTables
{
    public const int PalaceLevels = 10;

    /// <summary>The static sections of every player's database, by name.</summary>
    public static BSONObject Sections => sections.Value;

    // Lazy: the lists that it is made from stand in other files, and are set in no fixed order.
    private static readonly Lazy<BSONObject> sections = new(() => Row.Of(
        ("Strategies", Strategies()),
        ("CompoundScrolls", CompoundScrolls()),
        ("Civilizations", Civilizations()),
        ("Tasks", Tasks()),
        ("Units", Units()),
        ("Campaigns", Campaigns()),
        ("Scrolls", Scrolls()),
        ("Buildings", Buildings())));

    /// <summary>Two leading digits and zeros, so that prices are easy to read.</summary>
    private static long Round(double value)
    {
        if (value < 100) return (long)Math.Round(value);
        var unit = Math.Pow(10, Math.Floor(Math.Log10(value)) - 1);
        return (long)(Math.Round(value / unit) * unit);
    }

    private static string Level(int level) => "lv" + level;
}
