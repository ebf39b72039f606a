namespace Quorvel.Client;

/// <summary>The messages from the chat server, and the recent lines of the three channels, oldest first.</summary>
public partial class ActiveX
{
    /// <summary>How many messages are kept for each channel. The server keeps the same number.</summary>
    public const int MostMessages = 50;

    public BSONObject broMsgReceived;
    public BSONObject nationMsgReceived;
    public BSONObject worldMsgReceived;

    /// <summary>Handles the message in <see cref="zipBytes"/>. If it is damaged, it is dropped.</summary>
    public virtual void handleZipBytes()
    {
        try
        {
            var reply = Frame.Tree(decompress(zipBytes));
            xDebug.Log($"~~~~~ ActiveX Response{reply.ToLogString()}");
            switch (reply["Type"].str)
            {
                case "MsgHistory":
                    takeHistory(reply);
                    break;
                case "Msg":
                    takeMessage(reply);
                    break;
                case "Heartbeat":
                    (heartbeatWaiting, heartbeatWaitingTimer) = (false, 0);
                    break;
            }
        }
        catch (Exception exception)
        {
            i.ExceptionHandler(exception);
        }
        zipBytes = null;
    }

    public virtual void trimMsgList(BSONObject list)
    {
        if (list.Count <= MostMessages) return;
        BSONObject[] newest = [.. list.list.TakeLast(MostMessages)];
        list.Clear();
        foreach (var message in newest) list.Add(message);
    }

    private void takeHistory(BSONObject reply)
    {
        if (reply["MsgHistory"] is not { IsArray: true } history) return;
        switch (channelOf(reply))
        {
            case "Brotherhood":
                broMsgReceived = history;
                i.u?.ctlNoticeSystem?.compareBroChat();
                break;
            case "Nation":
                nationMsgReceived = history;
                break;
            case "World":
                worldMsgReceived = history;
                break;
            default:
                return;
        }
        settleLines(reply, history.list, isHistory: true);
        tellChats(reply["Channel"].str);
    }

    private BSONObject channelNamed(string channel) => channel switch { "Brotherhood" => broMsgReceived, "Nation" => nationMsgReceived, _ => worldMsgReceived };

    private void tellChats(string channel)
    {
        i.u?.ctlChatUI?.newMsgReceieved(channel);
        i.u?.rtsChatUI?.newMsgReceieved(channel);
    }

    private void takeMessage(BSONObject reply)
    {
        var notices = i.u?.ctlNoticeSystem;
        switch (channelOf(reply))
        {
            case "Brotherhood":
                keep(broMsgReceived, "bro");
                // The player's own lines aren't news for him. Those typed without a connection are published later, when he may have closed the chat.
                if (reply["SenderID"]?.str is { } sender && sender == i.d.uuid) break;
                notices?.newBroChatReceived = true;
                quoteOnMap(reply);
                break;
            case "Nation":
                keep(nationMsgReceived, "nation");
                notices?.newNationChatReceived = true;
                break;
            case "World":
                keep(worldMsgReceived, "world");
                notices?.newWorldChatReceived = true;
                i.bcm?.pushPreview(reply);
                // On the battle map, friends can answer each other only in the world's chat.
                if (isFriend(reply.Text("SenderID")) && i.u?.rtsChatUI.Object.ActiveInScene == false) quoteOnMap(reply);
                break;
            default:
                return;
        }
        if (reply["SenderID"]?.str == i.d.uuid) settleLines(reply, [reply], isHistory: false);
        tellChats(reply["Channel"].str);

        void keep(BSONObject list, string name)
        {
            list.Add(reply);
            trimMsgList(list);
            xDebug.Log($"~~~~~ ActiveX new {name} msg received :{reply.ToLogString()}");
        }
    }

    /// <summary>The battle map shows no marks, so a friend's line itself appears there.</summary>
    private void quoteOnMap(BSONObject reply)
    {
        if (i.activeUAID is not null && !reply.HasField("SmallTalk")) i.u.quote(reply.Text("SenderName"), reply.Text("Content"));
    }

    private bool isFriend(string sender) => sender != i.d.uuid && i.brotherhood.At("members", sender) is not null;

    /// <summary>The channel of a message, or null if the message is meant for another brotherhood.</summary>
    private string channelOf(BSONObject reply)
    {
        var channel = reply["Channel"]?.str;
        return channel == "Brotherhood" && reply["GID"]?.str != i.getUBID() ? null : channel;
    }
}
