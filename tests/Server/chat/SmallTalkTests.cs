/*
 * Checks the chat from a player's side: a real chat client is connected to a test server whose
 * clock moves only when a test moves it. A test says something or lets minutes pass, then waits
 * with Until, which keeps the client reading, until the expected message is in the client's list.
 * Texts are compared with the lines in the language file, which are grouped by the beginning of
 * their keys. The two tests with a restart connect a second client, to see what the server still
 * knows.
 */
using Quorvel.Client;

namespace Quorvel.Tests;

/// <summary>What computer players say in the chat, and which messages from other players are changed or rejected.</summary>
[Collection(ClientTrees.Name)]
public sealed class SmallTalkTests : IDisposable
{
    private const long Minute = 60_000;

    private readonly TestServer server = new() { Now = TestTime.Now };
    private readonly ChatPlayer player;

    public SmallTalkTests()
    {
        player = new ChatPlayer(server.Server);
        // The server sends the history of the world's channel last. Once it is here, the player has joined all channels.
        var none = player.Chat.worldMsgReceived;
        // Waits for another list rather than for a message, because the history of a new world may
        // be empty.
        Until(() => player.Chat.worldMsgReceived != none);
    }

    public void Dispose()
    {
        player.Dispose();
        server.Dispose();
    }

    [Theory, InlineData("World", "World"), InlineData("Nation", "FR")]
    public void A_player_is_answered_by_somebody_of_his_own_nation_in_its_language(string channel, string gid)
    {
        player.Say("Where do I get more soldiers?", channel, gid);
        Until(() => Heard(channel).Count > 0);
        Assert.Equal(player.Game.d.uuid, Heard(channel)[0]["SenderID"].str);
        // The clock moves only after the player's own message has come back, so the 20 seconds
        // begin when the server already knows the message.
        server.Now += 20_000;
        Until(() => Heard(channel).Count > 1);
        var answer = Heard(channel)[1];
        Assert.Equal("FR", answer["SenderNation"].str);
        // A newcomer gets a helpful answer.
        Assert.Contains(answer["Content"].str, Lines("TalkHelp").Select(line => line["FR"].str));
    }

    /// <summary>Hundreds of line breaks would push everybody else's lines out of the chat.</summary>
    [Fact]
    public void A_message_in_the_chat_loses_its_line_breaks()
    {
        var guest = server.Guest();
        guest.Beat("");
        BesiegedTests.Speak(server.Server.Addresses.Chat, guest.Uuid, "hello" + new string('\n', 400) + "you\u2028there", lines: 1);
        Until(() => Heard("World").Count > 0);
        Assert.Equal("hello you there", Heard("World")[0]["Content"].str);
    }

    [Fact]
    public void Half_of_the_remarks_are_news_and_no_remark_is_repeated_soon_even_in_another_channel()
    {
        // Somebody has just taken a city, and a mission has just ended.
        server.World.Do(() => server.World.Store.Keep("news", "", Row.Of(("TalkTaken", server.World.Now), ("TalkMission", server.World.Now))));
        for (var said = 0; said < 6; said++)
        {
            server.Now += 4 * Minute;
            // Remarks contains each text once, since Except drops duplicates. A repeated remark
            // therefore wouldn't raise the count, and the wait would fail.
            Until(() => Remarks.Count > said);
        }
        var texts = Remarks;
        Assert.Equal(6, texts.Distinct().Count());
        // Three of the six come from TalkCity, which leaves the other half for the news.
        Assert.Equal(3, texts.Count(text => Lines("TalkCity").Any(line => line.list.Any(known => known.str == text))));

        // In the nation's channel, the same lines would be in French.
        var nation = Heard("Nation").Select(static message => message["Content"].str).ToList();
        // Without this, the next check would also pass if nothing had been said in the nation's
        // channel.
        Assert.NotEmpty(nation);
        Assert.DoesNotContain(Lines("Talk"), line => line.list.Any(known => texts.Contains(known.str)) && nation.Contains(line["FR"].str));
    }

    /// <summary>
    /// Questions go before other words: "attack" and "Hi" don't matter in a message that asks for
    /// help. Only whole words count, so "won't" and "wonderful" aren't "won", and "His" isn't the
    /// greeting "Hi".
    /// </summary>
    [Theory]
    [InlineData("I hold Rome and London! Who dares to attack me?", "TalkBattle")]
    [InlineData("We won", "TalkBattle")]
    [InlineData("How do I attack?", "TalkHelp")]
    [InlineData("Hi all! What should I upgrade first?", "TalkHelp")]
    [InlineData("My city grows", "TalkReply")]
    [InlineData("It won't stop raining, what a wonderful day", "TalkReply")]
    [InlineData("His city grows", "TalkReply")]
    public void Whoever_writes_gets_an_answer_that_fits(string text, string topic)
    {
        player.Say(text);
        Until(() => Heard("World").Any(message => message["Content"].str == text));
        var before = Heard("World").Count;
        server.Now += 20_000;
        Until(() => Heard("World").Count > before);
        Assert.Contains(Heard("World")[before]["Content"].str, Lines(topic).SelectMany(static line => line.list.Select(static known => known.str)));
    }

    /// <summary>Members of a brotherhood get the same answers as everybody else.</summary>
    [Fact]
    public void Nobody_advises_others_to_join_a_brotherhood() =>
        Assert.DoesNotContain(Lines("Talk"), static line => line["EN"].str.Contains("join a brotherhood", StringComparison.OrdinalIgnoreCase));

    [Fact]
    public void A_topic_with_few_lines_uses_them_in_turn()
    {
        var lines = Lines("TalkHello").Select(static line => line["FR"].str).ToList();
        List<string> Greetings() => [.. Heard("Nation").Select(static message => message["Content"].str).Where(lines.Contains)];
        for (var said = 0; said <= lines.Count * 2; said++)
        {
            player.Say("Hello", "Nation", "FR");
            Until(() => Heard("Nation").Count(static message => message["Content"].str == "Hello") > said);
            server.Now += Minute;
            Until(() => Greetings().Count > said);
        }
        // The loop collects two full rounds and one more greeting. With three lines, that makes
        // seven: the fourth must equal the first, the fifth the second, and so on. The next check
        // makes sure that the first round has no repeats.
        Assert.All(Greetings().Zip(Greetings().Skip(lines.Count)), static pair => Assert.Equal(pair.First, pair.Second));
        Assert.Equal(lines.Count, Greetings().Take(lines.Count).Distinct().Count());
    }

    [Fact]
    public void Nobody_can_write_in_the_name_of_a_computer_player()
    {
        var own = player.Game.d.uuid;
        player.Game.d.uuid = server.World.Do(() => server.World.Players.Computers()[0]);
        player.Say("ghost");
        player.Game.d.uuid = own;
        // Sent after "ghost" by the same client, so nobody has to wait for something that never
        // comes: if "real" is first in the list, "ghost" was rejected.
        player.Say("real");
        Until(() => Heard("World").Count > 0);
        Assert.Equal("real", Heard("World")[0]["Content"].str);
    }

    [Fact]
    public void Whoever_comes_back_reads_what_was_said_meanwhile()
    {
        for (var said = 0; said < 3; said++)
        {
            server.Now += 4 * Minute;
            Until(() => Remarks.Count > said);
        }
        var (left, heard) = (server.World.Now, Heard("World").Count);
        player.Chat.closeConnection();
        server.Restart(() => server.Now += 600 * Minute);
        using var back = new ChatPlayer(server.Server);
        Until(() => back.Hears(back.Chat.worldMsgReceived.Count > heard));
        Assert.Equal(back.Chat.worldMsgReceived.Count, back.Chat.worldMsgReceived.list.Select(static message => message["Content"].str).Distinct().Count());
        // The history begins with what was heard before the restart, so that part is skipped. Ten
        // hours bring only 3 to 10 new messages, in order of time and none from the first hour.
        var times = back.Chat.worldMsgReceived.list.Skip(heard).Select(static message => message["TS"].n).ToList();
        Assert.InRange(times.Count, 3, 10);
        Assert.Equal(times.Order(), times);
        Assert.All(times, time => Assert.InRange(time, left + 60 * Minute, server.World.Now));
    }

    [Fact]
    public void After_a_restart_of_the_server_nothing_is_said_twice()
    {
        for (var said = 0; said < 7; said++)
        {
            server.Now += 4 * Minute;
            Until(() => Heard("World").Count > said);
        }
        player.Chat.closeConnection();
        server.Restart(() => server.Now += Minute);
        using var back = new ChatPlayer(server.Server);
        for (var said = 7; said < 10; said++)
        {
            // The history must have arrived before the clock moves, or an old message could be
            // taken for the new remark.
            Until(() => back.Hears(back.Chat.worldMsgReceived.Count >= said));
            server.Now += 4 * Minute;
            Until(() => back.Hears(back.Chat.worldMsgReceived.Count > said));
        }
        var texts = back.Chat.worldMsgReceived.list.Select(static message => message["Content"].str).ToList();
        Assert.Equal(texts.Count, texts.Distinct().Count());
    }

    /// <summary>Everything said in the world's channel, except the general replies that fit any message.</summary>
    private List<string> Remarks => [.. Heard("World").Select(static message => message["Content"].str).Except(Lines("TalkReply").SelectMany(static line => line.list.Select(static text => text.str)))];

    private List<BSONObject> Heard(string channel) => [.. (channel == "World" ? player.Chat.worldMsgReceived : player.Chat.nationMsgReceived).list];

    /// <summary>
    /// The topic is only the beginning of a key, so "Talk" returns the lines of all topics that
    /// start with it. Each line holds its text in several languages, by code.
    /// </summary>
    private static IEnumerable<BSONObject> Lines(string topic)
    {
        var texts = new BSONObject(FileIO.readFromSources("Lngs/lng"));
        return texts.keys.Where(key => key.StartsWith(topic)).Select(key => texts[key]);
    }

    private void Until(Func<bool> condition)
    {
        // The limit is in real time, because the server's clock stands still during the wait. Each
        // round lets only the first client read, so conditions about a second one go through its
        // own Hears.
        for (var limit = DateTime.UtcNow + Device.Patience; !condition(); Thread.Sleep(1))
        {
            Assert.True(DateTime.UtcNow < limit);
            player.Chat.update();
        }
    }
}
