using Quorvel.Client;

namespace Quorvel.Server;

/// <summary>
/// Computer players talk where players do: they greet whoever joins, answer whoever writes, and say a word now and then while somebody listens. Each speaks
/// the language of his nation, or English if the game doesn't know that language. All their lines are in the language tables, where "TalkHello1", "TalkHello2"
/// and so on belong to one topic.
/// </summary>
internal sealed class SmallTalk : IDisposable
{
    /// <summary>How soon the first remark comes in a group in which nobody has listened before.</summary>
    private const long FirstPause = 30 * Second;

    /// <summary>How long an event counts as news.</summary>
    private const long Fresh = 12 * Hour;

    private const string News = "news";

    /// <summary>Players below this palace level get helpful answers to their questions.</summary>
    private const int Experienced = 5;

    /// <summary>How many of its last lines a group remembers. They are repeated only if their topic has no other lines left.</summary>
    private const int Remembered = 60;

    /// <param name="Remarks">The topic of what computer players say without being asked.</param>
    /// <param name="Pause">The longest pause between two remarks; usually it is shorter.</param>
    /// <param name="News">Every other remark is about one of these topics, if there is recent news on it.</param>
    private sealed record Manners(string Remarks, long Pause, params string[] News);

    private static readonly Dictionary<string, Manners> channels = new()
    {
        // Newcomers see the world's chat, too. They have never heard of a council, so there is no news about it here.
        ["World"] = new("TalkCity", 4 * Minute, "TalkTaken"),
        ["Nation"] = new("TalkCity", 10 * Minute, "TalkElection", "TalkPolicy", "TalkMission"),
        ["Brotherhood"] = new("TalkRemark", 6 * Minute),
    };

    /// <summary>
    /// A line that somebody will say. Without a topic, it is a remark. Without a speaker, any computer player in the group may say it. In the world's chat, a
    /// nation limits the choice to its own players.
    /// </summary>
    private sealed record Line(long At, string? Topic, string? Speaker, string? Nation = null);

    private sealed class Group
    {
        public List<Line> Planned { get; } = [];
        public Queue<string> Said { get; } = [];
        public long NextRemark { get; set; }
        public long NextAnswer { get; set; }
        public string? LastSpeaker { get; set; }
        public bool HasToldNews { get; set; }
        public long NextThanks { get; set; }
    }

    private static readonly Lazy<BSONObject> texts = new(static () => new BSONObject(FileIO.readFromSources("Lngs/talk")));
    private static readonly Lazy<ILookup<string, string>> topics = new(static () => texts.Value.keys.ToLookup(static key => key.TrimEnd([.. "0123456789"])));

    /// <summary>The key of each line, by the line's text in any language.</summary>
    private static readonly Lazy<Dictionary<string, string>> keys = new(static () =>
        texts.Value.keys.SelectMany(static key => texts.Value.Must(key).list.Select(said => (Text: said.Text(), key))).DistinctBy(static line => line.Text).ToDictionary());

    private readonly World world;
    private readonly Dictionary<(string Channel, string Id), Group> groups = [];
    private readonly Timer timer;

    public SmallTalk(World world)
    {
        this.world = world;
        timer = new Timer(_ => SpeakWhenDue(), null, Second, Second);
    }

    /// <summary>
    /// Must be called when somebody begins to listen in a group. If the last message there is more than an hour old, remarks are added as if computer players
    /// had talked in the meantime: about one for every two hours of the last half day.
    /// </summary>
    public void Hear(string channel, string id)
    {
        if (!channels.ContainsKey(channel)) return;
        MarkOldLines();
        Group group;
        lock (groups) group = Of((channel, id));
        var history = world.Chat.History((channel, id)).list;
        if (history.Count == 0 || group.Said.Count > 0 && world.Now - history[^1].Long("TS") < Hour) return;
        world.Do(() =>
        {
            // A server that has just started learns from the history what was said.
            if (group.Said.Count == 0)
                foreach (var message in history.TakeLast(Remembered))
                    if (keys.Value.TryGetValue(message.Text("Content"), out var key)) group.Said.Enqueue(key);
            for (var at = Math.Max(history[^1].Long("TS"), world.Now - Fresh) + pause(); at < world.Now; at += pause()) Say((channel, id), group, new(0, null, null), at);
        });

        static long pause() => Random.Shared.NextInt64(Hour, 3 * Hour);
    }

    /// <summary>In an older world, the lines of computer players aren't marked as small talk yet.</summary>
    private void MarkOldLines() => world.Once("smallTalk", () =>
    {
        foreach (var id in world.Store.Ids(ChatGroup.Kind))
        {
            if (world.Store.Find(ChatGroup.Kind, id) is not { } group) continue;
            foreach (var line in group.Must("messages").list)
                if (world.Players.Find(line.Text("SenderID")) is { IsComputer: true }) line.SetField("SmallTalk", true);
            world.Store.Keep(ChatGroup.Kind, id, group);
        }
    });

    /// <summary>Lets a computer player welcome a new member. If the new member is a computer player, he says hello himself.</summary>
    public void Greet(Brotherhood own, Player member) =>
        Plan(("Brotherhood", own.Id), member.IsComputer ? "TalkHello" : "TalkWelcome", member.IsComputer ? member.Id : null, 4, 12);

    /// <summary>Lets a computer player in the brotherhood say something about what has just happened.</summary>
    public void Speak(Brotherhood own, string topic) => Plan(("Brotherhood", own.Id), topic, null, 5, 20);

    /// <summary>Lets two computer players congratulate the winner of a quick war, one in the world's chat and one in his brotherhood's.</summary>
    public void Cheer(Player winner)
    {
        Plan(("World", "World"), "TalkWon", null, 10, 60, winner.Nation);
        Praise(winner);
    }

    /// <summary>Lets a computer player in the player's brotherhood praise him.</summary>
    public void Praise(Player player)
    {
        if (world.Brotherhoods.Find(player.Brotherhood) is { } own) Speak(own, "TalkPride");
    }

    /// <summary>Notes an event that computer players talk about for a while.</summary>
    public void Notice(string topic, long at)
    {
        var news = world.Store.Find(News, "") ?? BSONObject.obj;
        news.SetField(topic, at);
        world.Store.Keep(News, "", news);
    }

    /// <summary>Lets a computer player answer what a player has written in a group. In the world's chat, somebody of the player's own nation answers.</summary>
    public void Answer(string channel, string id, string text, string sender)
    {
        if (!channels.ContainsKey(channel)) return;
        var (nation, isNew) = world.Do(() => world.Players.Find(sender) is { } player ? (player.Nation, player.PalaceLevel < Experienced) : (null, false));
        lock (groups)
        {
            var group = Of((channel, id));
            if (world.Now < group.NextAnswer) return;
            group.NextAnswer = world.Now + 30 * Second;
        }
        Plan((channel, id), HeardWords.Answer(text, isNew), null, 5, 20, nation);
    }

    /// <summary>Lets a computer player say thanks for a large gift, but only once if several gifts come close together.</summary>
    public void Thank(Brotherhood own)
    {
        lock (groups)
        {
            var group = Of(("Brotherhood", own.Id));
            if (world.Now < group.NextThanks) return;
            group.NextThanks = world.Now + 10 * Minute;
        }
        Speak(own, "TalkThanks");
    }

    public void Dispose()
    {
        using var ended = new ManualResetEvent(false);
        if (timer.Dispose(ended)) ended.WaitOne();
    }

    private void Plan((string Channel, string) place, string topic, string? speaker, int soonest, int latest, string? nation = null)
    {
        lock (groups)
        {
            var group = Of(place);
            group.Planned.Add(new(world.Now + Random.Shared.Next(soonest, latest) * Second, topic, speaker, nation));
            // The next remark has to wait, so that nobody cuts in with something else.
            group.NextRemark = Math.Max(group.NextRemark, world.Now + latest * Second + channels[place.Channel].Pause / 4);
        }
    }

    private static long Pause(string channel) => Random.Shared.NextInt64(channels[channel].Pause / 4, channels[channel].Pause);

    private Group Of((string Channel, string Id) place) =>
        groups.TryGetValue(place, out var group) ? group : groups[place] = new() { NextRemark = world.Now + FirstPause };

    /// <summary>Says what is due. The timer calls this once a second.</summary>
    public void SpeakWhenDue()
    {
        try
        {
            List<((string Channel, string Id) Place, Group Group, Line Line)> due = [];
            lock (groups)
            {
                foreach (var (place, group) in groups)
                {
                    var line = group.Planned.Find(line => line.At <= world.Now);
                    if (line is not null) group.Planned.Remove(line);
                    else if (group.NextRemark > world.Now) continue;
                    else
                    {
                        group.NextRemark = world.Now + Pause(place.Channel);
                        if (world.Chat.IsHeard(place)) line = new(0, null, null);
                    }
                    if (line is not null) due.Add((place, group, line));
                }
            }
            foreach (var (place, group, line) in due) world.Do(() => Say(place, group, line));
        }
        catch (Exception failure)
        {
            world.Store.Faults.Tell("Computer players can't talk", failure);
        }
    }

    private void Say((string Channel, string Id) place, Group group, Line line, long at = long.MaxValue)
    {
        var people = line.Speaker is { } one ? [one] : place.Channel switch
        {
            "World" => line.Nation is null ? world.Players.Computers() : People(line.Nation),
            "Nation" => People(place.Id),
            _ => [.. world.Brotherhoods.Find(place.Id)?.Computers.Select(static player => player.Id) ?? []],
        };
        if (people.Count > 1 && group.LastSpeaker is { } last) people.Remove(last);
        var elsewhere = SaidElsewhere(place.Channel);
        var topic = topics.Value[line.Topic ?? Remark(group, channels[place.Channel], elsewhere)];
        var unsaid = topic.Except(group.Said).ToList();
        // When all lines of the topic have been said, one of the oldest is repeated. A large topic has several to choose from, so that its lines don't come in
        // the same order again.
        if (unsaid.Count == 0) unsaid = [.. group.Said.Reverse().Where(topic.Contains).Distinct().TakeLast(Math.Max(1, topic.Count() / 4))];
        var lines = unsaid.Except(elsewhere).ToList();
        if (lines.Count == 0) lines = unsaid;
        if (people.Count == 0 || world.Players.Find(people[Random.Shared.Next(people.Count)]) is not { } speaker) return;
        var key = lines[Random.Shared.Next(lines.Count)];
        group.LastSpeaker = speaker.Id;
        group.Said.Enqueue(key);
        if (group.Said.Count > Remembered) group.Said.Dequeue();
        world.Chat.Say(speaker.Id, place.Channel, place.Id, texts.Value.Text(key, Language(speaker.Nation)), at);
        // Now and then, another computer player replies to a remark about city life.
        if (line.Topic is null && at == long.MaxValue && key.StartsWith("TalkCity", StringComparison.Ordinal) && Random.Shared.Next(3) == 0) Plan(place, "TalkReply", null, 8, 40);
    }

    /// <summary>What was said lately in the other channels. Players read all of them, so nobody should repeat it.</summary>
    private HashSet<string> SaidElsewhere(string channel)
    {
        lock (groups) return [.. groups.Where(other => other.Key.Channel != channel).SelectMany(static other => other.Value.Said)];
    }

    private string Remark(Group group, Manners manners, HashSet<string> elsewhere)
    {
        group.HasToldNews = manners.News.Length > 0 && !group.HasToldNews;
        if (!group.HasToldNews || world.Store.Find(News, "") is not { } news) return manners.Remarks;
        var untold = manners.News.Where(topic => news.Long(topic) > world.Now - Fresh && topics.Value[topic].Except(group.Said).Except(elsewhere).Any()).ToList();
        return untold.Count > 0 ? untold[Random.Shared.Next(untold.Count)] : manners.Remarks;
    }

    /// <summary>The nation's computer players. If there are none yet, some settle now.</summary>
    private List<string> People(string nation)
    {
        if (world.Players.Computers(nation).Count == 0) world.Brotherhoods.Settle(nation);
        return world.Players.Computers(nation);
    }

    private static string Language(string nation) => nation switch
    {
        "CN" or "TW" or "JP" or "DE" or "FR" or "ES" or "RU" => nation,
        "AT" => "DE",
        "MX" or "AR" or "CO" or "CL" or "PE" or "VE" or "CU" or "UY" or "EC" or "BO" or "PY" => "ES",
        "EG" or "SA" or "MA" or "DZ" or "IQ" or "SY" or "JO" or "TN" or "AE" => "AR",
        _ => "EN",
    };
}
