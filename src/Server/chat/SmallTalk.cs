using Quorvel.Client;

namespace Quorvel.Server;

/// <summary>Now and then a computer player says something to the world, in the language of his nation.</summary>
internal sealed class SmallTalk(World world)
{
    private const int Sayings = 86;
    private const long Pause = 4 * 60_000;

    private static readonly Lazy<BSONObject> texts = new(() => new BSONObject(FileIO.readFromSources("Lngs/lng")));

    private long next;

    public void SpeakWhenDue()
    {
        if (world.Now < next) return;
        next = world.Now + Pause;
        // To nobody, nobody speaks.
        if (!world.Chat.IsHeard("World")) return;
        var people = world.Players.Computers();
        var speaker = world.Players.Find(people[Random.Shared.Next(people.Count)]);
        world.Chat.Say(speaker.Id, "World", "World", texts.Value["Quote" + Random.Shared.Next(1, Sayings + 1)][Language(speaker.Nation)].str);
    }

    private static string Language(string nation) => nation switch
    {
        "CN" or "TW" or "JP" or "DE" or "FR" or "ES" or "RU" => nation,
        "EG" or "SA" or "MA" or "DZ" or "IQ" => "AR",
        _ => "EN",
    };
}
