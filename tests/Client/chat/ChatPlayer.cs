using Quorvel.Client;
using Quorvel.Server;

namespace Quorvel.Tests;

/// <summary>A player for whom only the chat runs, without the rest of the game.</summary>
public sealed class ChatPlayer : IDisposable
{
    /// <summary>Without a server, the chat hears only what the test gives it.</summary>
    public ChatPlayer(GameServer server = null, string ubid = "")
    {
        Game = new SyncedGame(ubid);
        Game.At("playerInfo").SetField("nation", "FR");
        Chat = new Ear { i = Game };
        Chat.init();
        if (server is null) return;
        // In these tests a second of the chat's time passes within milliseconds, so any server would seem late. The chat must not give up on it.
        Chat.connectMax = Chat.writeMax = Chat.heartbeatWaitingMax = float.PositiveInfinity;
        (Game.r.msgServerAddr, Game.r.msgServerPort) = ("127.0.0.1", server.Addresses.Chat);
        Device = new Device(server.Addresses.Game);
        Device.Register();
        Game.d.uuid = Device.Uuid;
    }

    /// <summary>
    /// Stands in for the rest of the game, and is connected to the game server. The chat uses this device's key to prove that it belongs to the same session.
    /// </summary>
    public Device Device { get; }

    public SyncedGame Game { get; }
    public Ear Chat { get; }

    /// <summary>Whether the player has entered all his channels.</summary>
    public bool IsIn => Chat.isConnected && Chat.msgSendQueue.IsEmpty;

    public void Say(string text, string channel = "World", string gid = "World") =>
        Chat.addMsg(new BSONObject("{\"Type\":\"Cmd\",\"Cmd\":\"Pub\",\"GID\":\"" + gid + "\",\"Channel\":\"" + channel + "\",\"Content\":\"" + text.Replace("\"", "\\\"") + "\"}"));

    /// <summary>Runs the chat for one step, and returns the given value. A test calls this in a loop until the value is true.</summary>
    public bool Hears(bool enough)
    {
        Chat.update();
        return enough;
    }

    public void Dispose()
    {
        Chat.closeConnection();
        Game.Dispose();
    }

    public sealed class Ear : ActiveX
    {
        /// <summary>Handles bytes as if they came from the server.</summary>
        public void Hear(byte[] bytes)
        {
            foreach (var read in bytes.Chunk(readBuff.Length))
            {
                read.CopyTo(readBuff, 0);
                readCallback(read.Length);
            }
        }
    }
}
