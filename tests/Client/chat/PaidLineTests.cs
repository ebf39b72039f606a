/*
 * Plays the server's part by hand for one chat client. Pay puts in a paid line, commandFailed
 * stands for the lost connection, and Hear feeds in packed messages, so that msgSendQueue shows
 * what would be sent again. The decision falls when a history arrives after the loss: paid lines
 * are compared with the player's own lines in it.
 */
using System.Text;
using Quorvel.Client;

namespace Quorvel.Tests;

/// <summary>A chat message that was paid for is published exactly once, whatever happens to the connection.</summary>
[Collection(ClientTrees.Name)]
public sealed class PaidLineTests : IDisposable
{
    private readonly ChatPlayer player = new();

    public void Dispose() => player.Dispose();

    [Fact]
    public void A_message_that_was_lost_with_the_connection_is_sent_again_but_only_once()
    {
        Pay("hello");
        player.Chat.commandFailed();
        Assert.Empty(player.Chat.msgSendQueue);
        HearHistory();
        Assert.Equal("hello", Assert.Single(player.Chat.msgSendQueue)["Content"].str);
        // The next history still lacks the message, but it isn't queued a second time, because it is already waiting to be sent.
        HearHistory();
        Assert.Single(player.Chat.msgSendQueue);
        // The player's own line comes back, which settles the payment, so neither the next loss
        // nor a history without the line queues it again.
        Hear(Said("hello"));
        player.Chat.commandFailed();
        HearHistory();
        Assert.Empty(player.Chat.msgSendQueue);
    }

    [Fact]
    public void Of_two_messages_with_the_same_words_only_the_one_that_is_missing_from_the_history_is_sent_again()
    {
        Pay("hello");
        Pay("hello");
        player.Chat.commandFailed();
        // The line from a minute before the payments can't be one of the two paid ones, so this
        // history accounts for just one of them.
        HearHistory(Said("hello", ago: 60_000), Said("hello"));
        Assert.Single(player.Chat.msgSendQueue);
        player.Chat.commandFailed();
        HearHistory(Said("hello"), Said("hello"));
        Assert.Empty(player.Chat.msgSendQueue);
    }

    private void Pay(string text) => player.Chat.addLine(Row.Of(("Type", "Cmd"), ("Cmd", "Pub"), ("GID", "World"), ("Channel", "World"), ("Content", text)), isFree: false);

    private string Said(string text, long ago = 0) =>
        Row.Of(("Type", "Msg"), ("GID", "World"), ("Channel", "World"), ("Content", text), ("SenderID", player.Game.d.uuid), ("TS", player.Game.d.serverTime - ago)).Print();

    private void HearHistory(params string[] said) => Hear("{\"Type\":\"MsgHistory\",\"GID\":\"World\",\"Channel\":\"World\",\"MsgHistory\":[" + string.Join(',', said) + "]}");

    private void Hear(string message) => player.Chat.Hear(player.Chat.addLength(player.Chat.compress(Encoding.UTF8.GetBytes(message))));
}
