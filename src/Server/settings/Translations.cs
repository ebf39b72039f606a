using Quorvel.Client;

namespace Quorvel.Server;

/// <summary>The texts that players have translated. Each translation goes back only to its author, who reads his own words in the game from then on.</summary>
internal sealed class Translations(World world)
{
    private const string Kind = "translations";
    private const int Asked = 5;

    /// <summary>
    /// The most characters that one translation may have, and that all translations of one player may have together. All sayings in one language have
    /// about 5,000 characters.
    /// </summary>
    private const int LongestText = 500, Most = 20_000;

    private static readonly HashSet<string> sayings = [.. Enumerable.Range(1, CtlWaitUI.LastQuote).Select(number => "Quote" + number)];

    /// <summary>Some of the wait screen's sayings that the player hasn't translated yet. These are the texts that gain most from a native speaker.</summary>
    public IEnumerable<string> Open(string player, string language)
    {
        var done = Of(player)?[language]?["texts"];
        var open = sayings.Where(key => done?.HasField(key) != true).ToArray();
        Random.Shared.Shuffle(open);
        return open.Take(Asked);
    }

    public void Keep(string player, string language, string key, string text)
    {
        if (world.Players.Find(player) is null || !Names.Languages.Contains(language) || !sayings.Contains(key) || text is "" or { Length: > LongestText })
            throw new Refusal("verificationFailed");
        var all = Of(player) ?? BSONObject.obj;
        if (!all.HasField(language)) all.AddField(language, Row.Of(("version", 0), ("texts", BSONObject.obj)));
        all.Must(language).Must("texts").SetField(key, text);
        all.Must(language).SetField("version", all.Long(language, "version") + 1);
        if (all.Print().Length > Most) throw Refusal.To(world.Players.Of(player), "more translations than he was asked for");
        world.Store.Keep(Kind, player, all);
    }

    /// <summary>Adds the player's translations to the heartbeat's reply if the device doesn't have the newest ones.</summary>
    public void Return(Player player, BSONObject known, BSONObject update)
    {
        BSONObject? all = null;
        foreach (var language in Names.Languages)
        {
            if (known[language + "Version"] is not { } version || (all ??= Of(player.Id))?[language] is not { } own || own.Long("version") <= version.n) continue;
            update.AddField(language + "Version", own.Long("version"));
            update.AddField(language + "Data", own["texts"]);
        }
    }

    private BSONObject? Of(string player) => player == "" ? null : world.Store.Find(Kind, player);
}
