/*
 * Plays a player and his friend on one server and checks when the chat's mark appears. Join brings
 * the player into a brotherhood, StayAway closes his game while others write and then opens it
 * again, and IsMarked waits for the chat's history before it looks at the mark. Write and Remark
 * produce the two kinds of lines that must be told apart: those of people and those of computer
 * players. The server's clock is moved by hand, so that lines clearly fall before or after the
 * moment when the player joins or leaves.
 */
using System.Reflection;
using Quorvel.Client;
using Quorvel.Engine;
using Quorvel.Server;

namespace Quorvel.Tests;

/// <summary>What friends write in the brotherhood's chat while the player is away has a mark until he has seen it, whatever device he uses.</summary>
public sealed class UnreadChatTests : PlayedGame
{
    private readonly ChatPlayer friend;

    public UnreadChatTests() => friend = new ChatPlayer(server.Server);

    public override void Dispose()
    {
        // The friend is connected to the server that the base class owns, so he goes first.
        friend.Dispose();
        base.Dispose();
    }

    [Fact]
    public void Only_what_a_friend_wrote_while_the_player_was_away_is_marked_and_only_until_he_has_seen_it_on_any_device()
    {
        Join(friend.Device.Found("Oak"));
        Assert.False(IsMarked());
        game.a.addLine(Row.Of(("Type", "Cmd"), ("Cmd", "Pub"), ("GID", game.getUBID()), ("Channel", "Brotherhood"), ("Content", "Hello Oak!")), isFree: false);
        // A paid line leaves this list once it is published. Only then does the next check show
        // that the player's own words set no mark.
        client.Until(() => player["paidLines"].Count == 0, 30);
        Assert.False(IsMarked());

        // Computer players always have something to say.
        StayAway(device: 0, Remark);
        Assert.False(IsMarked());
        StayAway(device: 0, () =>
        {
            Remark();
            // The remark must be stored before this call, which takes the sign of a computer
            // player only from lines that already exist.
            MakeOld();
        });
        Assert.False(IsMarked());
        StayAway(device: 0, () =>
        {
            // The friend's line comes before the remark, so a look at the newest line alone would
            // miss it.
            Write(friend, "Who has soldiers left?");
            Remark();
        });
        Assert.True(IsMarked());
        StayAway(device: 1);
        Assert.True(IsMarked());
        client.Click("mainUI/btnChat");
        client.Advance(0.2);
        // Opening the chat isn't enough: the line counts as seen only after a click on the
        // brotherhood's tab.
        Assert.True(client.Shows("chatUI/chatTabNoticeObj"));
        client.Click("chatUI/brotherhoodTab");
        client.Advance(0.2);
        Assert.False(client.Shows("chatUI/chatTabNoticeObj"));
        // The line was read on device 1, so device 0 can know of it only through what was
        // uploaded.
        StayAway(device: 0);
        Assert.False(IsMarked());
    }

    /// <summary>Computer players say these very words, too.</summary>
    [Fact]
    public void A_friend_who_only_says_hello_is_marked_like_any_other()
    {
        Join(friend.Device.Found("Oak"));
        Assert.False(IsMarked());
        // These are the words that Remark uses, so the mark can't depend on the text of a line.
        StayAway(device: 0, () => Write(friend, "Hello everybody!"));
        Assert.True(IsMarked());
    }

    [Fact]
    public void What_friends_write_to_a_player_whom_they_accept_while_he_is_away_is_marked()
    {
        var oak = friend.Device.Found("Oak");
        friend.Game.At("interact").SetField("ubid", oak);
        Write(friend, "Is anybody here?");
        game.r.applyBrotherhood(Row.Of(("ubid", oak)));
        // The application must have left the client before the client is closed, or there would be
        // nothing to accept.
        client.Until(() => game.r.cmds.Count == 0, 30);
        var (id, name, password) = (game.d.uuid, game.d.username, game.d.password);
        Upload();
        client.Dispose();
        server.Now += 60_000;
        friend.Device.Accept(id);
        // One second later, the welcome is clearly newer than the membership, while the friend's
        // first line is older.
        server.Now += 1000;
        Write(friend, "Welcome, Anna!");
        Open(name, password, device: 0);
        client.Until(() => game.getUBID() == oak, 60);
        Assert.True(IsMarked());
    }

    [Fact]
    public void What_a_brotherhood_said_before_the_player_joined_isnt_new_even_if_he_comes_from_another_one_or_comes_back()
    {
        var oak = friend.Device.Found("Oak");
        Join(oak);
        Assert.False(IsMarked());
        Kick();
        using var other = new ChatPlayer(server.Server);
        Join(other.Device.Found("Elm"), other);
        Assert.False(IsMarked());
        Kick(other);
        // Join lets the friend write once more before he accepts the player, so Oak has a line
        // that is new since the kick and still must not be marked.
        Join(oak);
        Assert.False(IsMarked());
    }

    /// <summary>Usually, the marks of the main display take turns to be red.</summary>
    [Fact]
    public void A_friends_line_makes_the_chats_mark_red_at_once_but_not_forever()
    {
        Join(friend.Device.Found("Oak"));
        game.d.db["buildings"].SetField("palaceLv", 4);
        // This gives another mark a reason to be red, so the chat's mark has to get ahead in the
        // turns.
        client.UI.ctlNoticeSystem.newInventoryAdded = true;
        client.Advance(1);
        Write(friend, "Are you there?");
        client.Until(() => client.Shows("mainUI/chatNoticeObj"), 30);
        client.Advance(0.5);
        Assert.Equal("newsMark", client.Find("mainUI/chatNoticeObj").Get<Image>().SpriteName);
        client.Advance(125);
        Assert.Equal("quietMark", client.Find("mainUI/chatNoticeObj").Get<Image>().SpriteName);
    }

    /// <summary>The battle map has no button with a mark for the brotherhood's chat. A friend who is there, too, can only answer in the world's chat.</summary>
    [Fact]
    public void A_friends_line_appears_on_the_battle_map()
    {
        Join(friend.Device.Found("Oak"));
        using var stranger = new ChatPlayer(server.Server);
        EnterMatch();
        Remark();
        Write(friend, "Come to Rome!");
        Write(stranger, "Does anybody sell gems?", "World");
        Write(friend, "I am in Rome now!", "World");
        var said = new HashSet<string>();
        // Add returns false for a text that is already known, so the search runs only when the
        // toast changes, and the set keeps each text seen on the way. The awaited line was written
        // last, so the earlier ones had their chance to appear.
        client.Until(() => said.Add(client.Text("toaster/toasterText")) && said.Any(static line => line.EndsWith(": I am in Rome now!")), 30);
        Assert.Contains(said, static line => line.EndsWith(": Come to Rome!"));
        Assert.DoesNotContain(said, static line => line.Contains("Hello everybody!") || line.Contains("gems"));
    }

    /// <summary>Lets the leader write a line and accept the player.</summary>
    private void Join(string brotherhood, ChatPlayer leader = null)
    {
        leader ??= friend;
        leader.Game.At("interact").SetField("ubid", brotherhood);
        // This line is older than the membership. It also gives the brotherhood a history, without
        // which IsMarked would wait in vain.
        Write(leader, "Is anybody here?");
        game.r.applyBrotherhood(Row.Of(("ubid", brotherhood)));
        client.Until(() => game.r.cmds.Count == 0, 30);
        server.Now += 1000;
        leader.Device.Accept(game.d.uuid);
        client.Until(() => game.getUBID() == brotherhood, 60);
    }

    private void Kick(ChatPlayer leader = null)
    {
        (leader ?? friend).Device.Ask("ServiceBrotherhoodOperation", $"\"mode\":\"kick\",\"memberID\":\"{game.d.uuid}\"");
        // Waits until the player's own client knows that he is out, so that a following Join
        // starts from there.
        client.Until(() => game.getUBID() == "", 60);
    }

    /// <summary>Ends the game, lets others write something, and starts the game again.</summary>
    private void StayAway(int device, Action meanwhile = null)
    {
        // The state must reach the server before the client is closed, because the game is opened
        // again from there, perhaps on another device.
        Upload();
        var (name, password) = (game.d.username, game.d.password);
        client.Dispose();
        server.Now += 60_000;
        meanwhile?.Invoke();
        Open(name, password, device);
    }

    /// <summary>Lets a computer player say something.</summary>
    private void Remark()
    {
        // The world's chat isn't public, so it is reached by name. If Chat or Say gets another
        // name or other parameters, this fails only when the test runs.
        var chat = typeof(World).GetProperty("Chat", BindingFlags.Instance | BindingFlags.NonPublic).GetValue(server.World);
        chat.GetType().GetMethod("Say").Invoke(chat, [server.World.Players.Computers()[0], "Brotherhood", friend.Game.getUBID(), "Hello everybody!", long.MaxValue]);
    }

    /// <summary>Turns the world into an older one, in which the lines of computer players have no mark of their own.</summary>
    private void MakeOld() => server.World.Do(() =>
    {
        var (store, oak) = (server.World.Store, "Brotherhood " + friend.Game.getUBID());
        var chat = store.Find("chat", oak);
        foreach (var line in chat["messages"].list) line.RemoveField("SmallTalk");
        store.Keep("chat", oak, chat);
        store.Remove("setting", "smallTalk");
    });

    private static void Write(ChatPlayer writer, string line, string channel = "Brotherhood")
    {
        writer.Say(line, channel, channel == "World" ? channel : writer.Game.getUBID());
        // The writer waits until he hears his own line, so the server has published it before the
        // test goes on.
        Assert.True(SpinWait.SpinUntil(() => writer.Hears((channel == "World" ? writer.Chat.worldMsgReceived : writer.Chat.broMsgReceived).list.Any(said => said["Content"].str == line)), Device.Patience));
    }

    private bool IsMarked()
    {
        // Without this wait, a missing mark could just mean that the history hasn't arrived. The
        // first line's GID is compared because, after a change of brotherhood, the list may still
        // hold the lines of the former one.
        client.Until(() => game.a.isConnected && game.a.msgSendQueue.IsEmpty && game.getBroChatMessages() is { Count: > 0 } said && said[0]["GID"].str == game.getUBID(), 60);
        client.Advance(0.5);
        return client.Shows("mainUI/chatNoticeObj");
    }
}
