using Quorvel.Client;
using Quorvel.Engine;

namespace Quorvel.Tests;

/// <summary>Uses the world's chat as a newcomer does, with mouse and keyboard, on the game's own server.</summary>
public sealed class ChatPlayedTests : PlayedGame
{
    private CtlChatUI chat => game.On<CtlChatUI>("chatUI");

    [Fact]
    public void Computer_players_answer_the_player_and_he_pays_gems_for_each_line_after_the_free_ones()
    {
        player.Set(("chatWorldSend", 19), ("gem", 3));
        client.Until(() => game.a.isConnected && game.a.msgSendQueue.IsEmpty, 30);
        client.Click("mainUI/btnChat");
        // A line with nothing but spaces isn't sent.
        client.Click("chatUI/msgInput");
        client.Type("  ");
        client.Click("chatUI/sendButton");
        Send("Where do I get more soldiers?", "sendButton");
        var nation = game.getPlayerNation();
        server.Now += 20_000;
        client.Until(() => game.a.worldMsgReceived.list.Any(said => said["SenderID"].str != game.d.uuid && said["SenderNation"].str == nation), 600);
        Assert.Equal((20, 3), (player.Int("chatWorldSend"), player.Int("gem")));
        Assert.False(chat.freeSendBtn.Active);

        Send("Thank you!", "gemSendBtn");
        Assert.Equal((21, 1), (player.Int("chatWorldSend"), player.Int("gem")));
        client.Until(() => player["paidLines"].Count == 0, 30);
        // The player doesn't have enough gems left for another line, so he can't write any more.
        Assert.True(chat.gemReason.Object.Active);
        // He can write again when a new day brings free lines.
        player.SetField("nextFreeChatReset", 0);
        game.d.serverTime += 60_000;
        client.Advance(0.1);
        Assert.Equal((true, false), (chat.freeSendBtn.Active, chat.gemReason.Object.Active));
    }

    /// <summary>The player writes his last free line of the day. While it waits to be sent, he can't write another free one.</summary>
    [Theory]
    [InlineData("the link comes back")]
    [InlineData("killed")]
    [InlineData("another device")]
    public void A_line_typed_without_a_connection_is_published_once_and_isnt_counted_before_that(string what)
    {
        player.SetField("chatWorldSend", 19);
        // The lines that are waiting to be sent are kept in "paidLines". A record from a client that keeps no such lines doesn't have this field.
        player.RemoveField("paidLines");
        client.Until(() => game.a.isConnected && game.a.msgSendQueue.IsEmpty, 30);
        client.Click("mainUI/btnChat");
        game.a.commandFailed();
        game.a.retryTimer = game.a.timer + 3;
        client.Click("chatUI/msgInput");
        client.Type("Is anybody there?");
        client.Press(Key.Enter);
        Assert.Equal((19, false, ""), (player.Int("chatWorldSend"), chat.freeSendBtn.Active, chat.msgInputField.Value));
        client.Advance(0.1);
        Assert.Equal(("Is anybody there?", game.lng.getText("ChatSending")), (chat.messageItemList[0].msgContent.Value, chat.messageItemList[0].msgTime.Instead));
        client.Advance(2);
        // The next attempt to connect fails, too.
        game.a.commandFailed();

        if (what != "the link comes back") KillAndStart(device: what == "killed" ? 0 : 1);
        client.Until(() => player.Int("chatWorldSend") == 20, 60);
        client.Advance(1);
        game.a.commandFailed();
        client.Until(() => game.a.isConnected && game.a.msgSendQueue.IsEmpty, 60);
        client.Advance(1);
        Assert.Equal((1, 20), (game.a.worldMsgReceived.list.Count(said => said["Content"].str == "Is anybody there?"), player.Int("chatWorldSend")));
    }

    /// <summary>When the player enters the chat on the other device, the server closes this device's connection.</summary>
    [Fact]
    public void A_game_that_has_ended_because_the_player_logged_in_elsewhere_stays_out_of_the_chat()
    {
        client.Until(() => game.a.isConnected && game.a.msgSendQueue.IsEmpty, 30);
        using var other = new ChatPlayer(server.Server);
        (other.Device.Uuid, other.Device.Name, other.Device.Password) = (game.d.uuid, game.d.username, game.d.password);
        other.Device.LogIn();
        game.tellSoon();
        client.Until(() => client.Shows("maintenanceUI"), 60);
        (other.Game.d.uuid, other.Game.r.tempkeyArray) = (game.d.uuid, other.Device.Key);
        Assert.True(SpinWait.SpinUntil(() => other.Hears(other.IsIn), Device.Patience));

        client.Until(() => !game.a.isConnected, 30);
        for (var second = 0; second < 40; second++)
        {
            client.Advance(1);
            Assert.False(game.a.connecting || game.a.isConnected);
        }
    }

    [Fact]
    public void An_open_chat_with_fifty_lines_allocates_no_memory_while_nothing_changes()
    {
        game.Talk("World", 50);
        client.Click("mainUI/btnChat");
        client.Advance(1);
        var open = chat;
        Assert.Equal(50, open.messageItemList.Count(item => item.Object.Active));
        Assert.Equal(0, Garbage.Of(() =>
        {
            for (var frame = 0; frame < 100; frame++) open.OnFrame();
        }));
    }

    /// <summary>A line grows when a font for its letters is found and they need more room than the boxes in their place.</summary>
    [Fact]
    public void The_newest_line_stays_in_view_when_lines_grow_but_a_player_who_reads_older_ones_isnt_disturbed()
    {
        game.Talk("World", 30);
        client.Click("mainUI/btnChat");
        client.Advance(0.2);
        Grow(3);
        Assert.Equal(0, chat.messageScroll.VerticalPosition);

        chat.messageScroll.VerticalPosition = 0.5f;
        var read = chat.messageItemList[15].Object;
        var place = read.ScreenPoint();
        Grow(2);
        Assert.Equal(place, read.ScreenPoint());

        void Grow(int line)
        {
            chat.messageItemList[line].msgContent.Value = string.Join('\n', "A line that has become much higher".Split(' '));
            client.Advance(0.1);
        }
    }

    private void Send(string text, string button)
    {
        client.Click("chatUI/msgInput");
        client.Type(text);
        client.Click("chatUI/" + button);
        client.Until(() => game.a.worldMsgReceived.list.Any(said => said["Content"].str == text), 30);
    }
}
