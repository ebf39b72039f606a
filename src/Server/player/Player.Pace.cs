using Quorvel.Client;

namespace Quorvel.Server;

/// <summary>
/// Limits how often a player can do things that affect other players or burden the server. Each deed counts as taking a certain time, which is far less than
/// any player needs for it. Many deeds may come close together, as they do after a lost connection.
/// </summary>
public sealed partial class Player
{
    private const string Line = "nextLine", Gift = "nextGift", Army = "nextArmy";

    /// <summary>Whether the player has time for another battle: a device fights one at a time.</summary>
    internal bool HasTimeToFight() => HasTimeFor("nextBattle", 10 * Second, Minute);

    /// <summary>
    /// Whether the player has time for another battle in a war between brotherhoods. Each war lasts a day and gives him three. These battles cost no stamina, so he
    /// could otherwise found a brotherhood, win the loot of three battles, leave, and begin again.
    /// </summary>
    internal bool HasTimeForWar() => HasTimeFor("nextWarBattle", 8 * Hour, 40 * Hour);

    /// <summary>Whether the player has time for another match on the battle map, which lasts half an hour.</summary>
    internal bool HasTimeToPlay() => HasTimeFor("nextMatch", 10 * Minute, 40 * Minute);

    /// <summary>
    /// Whether the player has time to send another army across a battle map or to one of the world's cities. All who look at the map are told of each march, and
    /// everybody waits while the armies fight that have reached a city.
    /// </summary>
    internal bool HasTimeToMarch() => HasTimeFor("nextMarch", 5 * Second, 150 * Second);

    /// <summary>Whether the player has time for another bet that counts in the missions.</summary>
    internal bool HasTimeToBet() => HasTimeFor("nextBet", 20 * Second, 60 * Minute);

    /// <summary>Whether the player has time for another line in the chat.</summary>
    internal bool HasTimeToSpeak() => HasTimeFor(Line, Second, 30 * Second);

    /// <summary>
    /// Whether the player has time to apply to another brotherhood or to found one. A computer president accepts him at once, and whenever a member comes or goes,
    /// the battle maps of the others have to be loaded again. For each founder who leaves, the server keeps a note about his share in the mission's prize.
    /// </summary>
    internal bool HasTimeToApply() => HasTimeFor("nextApplication", 2 * Minute, 60 * Minute);

    /// <summary>Whether the player has time to send more feedback to the people who run the server.</summary>
    internal bool HasTimeToWrite() => HasTimeFor("nextFeedback", Minute, 30 * Minute);

    /// <summary>
    /// Whether the player has time for another gift. The larger a gift is, the more time it takes. All his gifts together may take no more time than his city
    /// has existed, plus the time for one full store, or for five if this is his first gift. A single gift may take no more than a day. Even the gift of a
    /// player who has saved for a month takes only a third of that.
    /// </summary>
    /// <param name="stores">The size of the gift, measured in full stores.</param>
    internal bool HasTimeToGive(double stores)
    {
        const string Given = "given";
        const long Store = 10 * Minute, FirstGift = 5 * Store;
        var (given, time) = (account.Long(Given), (long)(stores * Store));
        if (time == 0) return true;
        if (time > Day || given + time > Age + (given == 0 ? FirstGift : Store) || !HasTimeFor(Gift, time, 200 * Minute)) return false;
        Set(Given, new BSONObject(given + time));
        return true;
    }

    /// <summary>
    /// Whether the player's soldiers have had the time to learn something more. All that they have ever learned may take no more time than the city has
    /// existed, plus the time for one full treasury. Even a player who spends all his loot and gems on scrolls needs only a fraction of that.
    /// </summary>
    /// <param name="stores">What the soldiers' new strength has cost, as a multiple of the most gold that a city with his palace can store.</param>
    internal bool HasTimeToLearn(double stores)
    {
        const string Learned = "learned";
        const long Store = 3 * Hour;
        var learned = account.Long(Learned) + (long)(stores * Store);
        if (learned > Age + Store) return false;
        Set(Learned, new BSONObject(learned));
        return true;
    }

    /// <summary>
    /// Whether a new city's record may grow by this many characters. It may grow three times as fast as the busiest player's. The number of new accounts from
    /// one address is limited, too (see <see cref="Newcomers"/>), so new accounts can't fill the disk.
    /// </summary>
    internal bool HasTimeToGrow(long letters)
    {
        const long InAnHour = 50_000;
        var time = letters * Hour / InAnHour;
        return !IsNewCity || HasTimeFor("nextLetters", time, Hour - time);
    }

    /// <summary>
    /// Whether the player has time to raise another army. Soldiers who don't come home must be replaced by new ones, and training takes time for each place in
    /// the camps.
    /// </summary>
    internal bool HasTimeToTrain(long places) => HasTimeFor(Army, TimeToTrain(places), 120 * Minute);

    /// <summary>
    /// Whether the player has time for new soldiers, whatever has become of the earlier ones. He can fill his camps every ten minutes. After a long pause, he
    /// can fill them two dozen times in a row.
    /// </summary>
    internal bool HasTimeToRecruit(long places) => HasTimeFor("nextRecruits", 20 * Minute * places / Claims.Places(this), 4 * Hour);

    /// <summary>Gives back the training time of soldiers who come home, because nobody has to be trained in their place.</summary>
    private void SaveTraining(long places)
    {
        if (account[Army] is { } next) Set(Army, new BSONObject(next.n - TimeToTrain(places)));
    }

    private long TimeToTrain(long places) => (long)(Math.Min(1, 2.0 * places / Claims.Places(this)) * 10 * Minute);

    /// <param name="delayed">A deed is allowed up to this many milliseconds before its time, so that several deeds can come close together.</param>
    private bool HasTimeFor(string deed, long time, long delayed)
    {
        var next = Math.Max(world.Now, account.Long(deed));
        if (next > world.Now + delayed) return false;
        Set(deed, new BSONObject(next + time));
        return true;
    }
}
