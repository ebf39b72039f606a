using Quorvel.Client;

namespace Quorvel.Server;

/// <summary>
/// How fast somebody can do what costs others something. Each deed takes a certain time, far less than any player needs; many may come close together, as
/// they do after a lost connection.
/// </summary>
public sealed partial class Player
{
    private const string Line = "nextLine", Gift = "nextGift", Army = "nextArmy";

    /// <summary>A device fights one battle at a time.</summary>
    internal bool HasTimeToFight() => HasTimeFor("nextBattle", 10 * Second, Minute);

    /// <summary>For another match on the battle map, which lasts half an hour.</summary>
    internal bool HasTimeToPlay() => HasTimeFor("nextMatch", 10 * Minute, 40 * Minute);

    /// <summary>For a bet to count in the missions.</summary>
    internal bool HasTimeToBet() => HasTimeFor("nextBet", 20 * Second, 60 * Minute);

    /// <summary>For a line in the chat.</summary>
    internal bool HasTimeToSpeak() => HasTimeFor(Line, Second, 30 * Second);

    /// <summary>For an opinion that is sent to whoever runs the server.</summary>
    internal bool HasTimeToWrite() => HasTimeFor("nextFeedback", Minute, 30 * Minute);

    /// <summary>
    /// Everything that a city has ever given may take no more time than the city is old, and one gift no more than a day: that is three times as much as
    /// somebody gives who has saved for a month. A newcomer's first gift counts all the same, and so do small ones.
    /// </summary>
    /// <param name="stores">What he gives, in full stores.</param>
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
    /// Everything that the player's soldiers have ever learned may take no more time than the city is old, plus that of a first treasury: ten times as fast
    /// as players pay for it.
    /// </summary>
    /// <param name="stores">What it has cost, in full treasuries.</param>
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
    /// For a new city's record to grow by this many letters: three times as fast as the busiest player's does. Since an address can make 500 accounts at once
    /// and then only a few, this limits what its newcomers store in an hour.
    /// </summary>
    internal bool HasTimeToGrow(long letters)
    {
        const long InAnHour = 50_000;
        var time = letters * Hour / InAnHour;
        return !IsNewCity || HasTimeFor("nextLetters", time, Hour - time);
    }

    /// <summary>Soldiers who don't come home must be replaced by new ones; training takes time for each place in the camps.</summary>
    internal bool HasTimeToTrain(long places) => HasTimeFor(Army, TimeToTrain(places), 120 * Minute);

    /// <summary>For new soldiers, wherever those before them have gone: enough to fill the camps every ten minutes, or two dozen times in a row.</summary>
    internal bool HasTimeToRecruit(long places) => HasTimeFor("nextRecruits", 20 * Minute * places / Claims.Places(this), 4 * Hour);

    /// <summary>The soldiers are home again, and can leave once more.</summary>
    private void SaveTraining(long places)
    {
        if (account[Army] is { } next) Set(Army, new BSONObject(next.n - TimeToTrain(places)));
    }

    private long TimeToTrain(long places) => (long)(Math.Min(1, 2.0 * places / Claims.Places(this)) * 10 * Minute);

    /// <param name="delayed">How far the player's deeds may be ahead of the time that they take.</param>
    private bool HasTimeFor(string deed, long time, long delayed)
    {
        var next = Math.Max(world.Now, account.Long(deed));
        if (next > world.Now + delayed) return false;
        Set(deed, new BSONObject(next + time));
        return true;
    }
}
