using Quorvel.Client;
using Quorvel.Engine;

namespace Quorvel.Tests;

/// <summary>What friends write in the brotherhood's chat while the player is away has a mark until he has seen it, whatever device he uses.</summary>
public sealed class UnreadChatTests : PlayedGame
{
    private readonly ChatPlayer friend;

    public UnreadChatTests() => friend = new ChatPlayer(server.Server);

    public override void Dispose()
    {
        friend.Dispose();
        base.Dispose();
    }

    [Fact]
    public void Only_what_a_friend_wrote_while_the_player_was_away_is_marked_and_only_until_he_has_seen_it_on_any_device()
    {
        Join(friend.Device.Found("Oak"));
        Assert.False(IsMarked());
        game.a.addLine(Row.Of(("Type", "Cmd"), ("Cmd", "Pub"), ("GID", game.getUBID()), ("Channel", "Brotherhood"), ("Content", "Hello Oak!")), isFree: false);
        client.Until(() => game.getBroChatMessages().Count == 2, 30);
        Assert.False(IsMarked());

        // Computer players always have something to say.
        var remark = game.lng.getText("TalkRemark1");
        StayAway(device: 0, remark);
        Assert.False(IsMarked());
        StayAway(device: 0, "Who has soldiers left?", remark);
        Assert.True(IsMarked());
        StayAway(device: 1);
        Assert.True(IsMarked());
        client.Click("mainUI/btnChat");
        client.Advance(0.2);
        Assert.True(client.Shows("chatUI/chatTabNoticeObj"));
        client.Click("chatUI/brotherhoodTab");
        client.Advance(0.2);
        Assert.False(client.Shows("chatUI/chatTabNoticeObj"));
        StayAway(device: 0);
        Assert.False(IsMarked());
    }

    [Fact]
    public void What_a_brotherhood_said_before_the_player_joined_isnt_new_even_if_he_comes_from_another_one()
    {
        var oak = friend.Device.Found("Oak");
        Join(oak);
        Assert.False(IsMarked());
        friend.Device.Ask("ServiceBrotherhoodOperation", $"\"mode\":\"kick\",\"memberID\":\"{game.d.uuid}\"");
        client.Until(() => game.getUBID() == "", 60);

        using var other = new ChatPlayer(server.Server);
        Join(other.Device.Found("Elm"), other);
        Assert.False(IsMarked());
    }

    /// <summary>Usually, the marks of the main display take turns to be red.</summary>
    [Fact]
    public void A_friends_line_makes_the_chats_mark_red_at_once_but_not_forever()
    {
        Join(friend.Device.Found("Oak"));
        game.d.db["buildings"].SetField("palaceLv", 4);
        client.UI.ctlNoticeSystem.newInventoryAdded = true;
        client.Advance(1);
        Write(friend, "Are you there?");
        client.Until(() => client.Shows("mainUI/chatNoticeObj"), 30);
        client.Advance(0.5);
        Assert.Equal("newsMark", client.Find("mainUI/chatNoticeObj").Get<Image>().SpriteName);
        client.Advance(125);
        Assert.Equal("quietMark", client.Find("mainUI/chatNoticeObj").Get<Image>().SpriteName);
    }

    /// <summary>Lets the leader write a line and accept the player.</summary>
    private void Join(string brotherhood, ChatPlayer leader = null)
    {
        leader ??= friend;
        leader.Game.At("interact").SetField("ubid", brotherhood);
        Write(leader, "Is anybody here?");
        game.r.applyBrotherhood(Row.Of(("ubid", brotherhood)));
        client.Until(() => game.r.cmds.Count == 0, 30);
        leader.Device.Accept(game.d.uuid);
        client.Until(() => game.getUBID() == brotherhood, 60);
    }

    /// <summary>Ends the game, lets the friend write some lines, and starts the game again.</summary>
    private void StayAway(int device, params string[] lines)
    {
        Upload();
        var (name, password) = (game.d.username, game.d.password);
        client.Dispose();
        server.Now += 60_000;
        foreach (var line in lines) Write(friend, line);
        Open(name, password, device);
    }

    private static void Write(ChatPlayer writer, string line)
    {
        writer.Say(line, "Brotherhood", writer.Game.getUBID());
        Assert.True(SpinWait.SpinUntil(() => writer.Hears(writer.Chat.broMsgReceived.list.Any(said => said["Content"].str == line)), Device.Patience));
    }

    private bool IsMarked()
    {
        client.Until(() => game.a.isConnected && game.a.msgSendQueue.IsEmpty && game.getBroChatMessages() is { Count: > 0 } said && said[0]["GID"].str == game.getUBID(), 60);
        client.Advance(0.5);
        return client.Shows("mainUI/chatNoticeObj");
    }
}
