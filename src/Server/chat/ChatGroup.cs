using System.Collections.Concurrent;
using Quorvel.Client;

namespace Quorvel.Server;

/// <summary>The players who read a channel together, and its newest messages, which survive a restart of the server.</summary>
internal sealed class ChatGroup(World world, string channel, string gid, Func<string, bool> admits)
{
    public const string Kind = "chat";

    private readonly ConcurrentDictionary<Connection, string> members = [];
    private Task sending = Task.CompletedTask;

    /// <summary>Adds a member. He gets the newest messages at once, and from then on every new one.</summary>
    /// <param name="alone">
    /// Whether to close all other connections that claim to be this player's. His device has given them up and sends its last lines again over the new one, so
    /// the server must accept nothing more over the old ones.
    /// </param>
    public void Join(Connection connection, string playerId, bool alone) => world.Do(() =>
    {
        if (alone)
            foreach (var (other, listener) in members)
                if (listener == playerId && other != connection)
                {
                    Leave(other);
                    other.Dispose();
                }
        members[connection] = playerId;
        connection.Send(ChatLink.Pack(Row.Of(("Type", "MsgHistory"), ("GID", gid), ("Channel", channel), ("MsgHistory", History))));
    });

    public bool IsEmpty => members.IsEmpty;

    public void Leave(Connection connection) => members.TryRemove(connection, out _);

    /// <summary>Keeps the message and sends it to all members, its sender included. Members who no longer belong here are removed instead.</summary>
    public void Publish(BSONObject message) => world.Do(() =>
    {
        var newest = BSONObject.arr;
        foreach (var known in History.list.TakeLast(ActiveX.MostMessages - 1)) newest.Add(known);
        newest.Add(message);
        world.Store.Keep(Kind, Id, Row.Of(("messages", newest)));

        var (frame, readers) = (ChatLink.Pack(message), new List<Connection>());
        foreach (var (connection, playerId) in members)
            if (admits(playerId)) readers.Add(connection);
            else Leave(connection);
        // With thousands of readers, sending takes a while, and the world doesn't wait for it.
        sending = sending.ContinueWith(_ => readers.ForEach(reader => reader.Send(frame)), TaskScheduler.Default);
    });

    private string Id => channel + " " + gid;

    public BSONObject History => world.Store.Find(Kind, Id)?["messages"] ?? BSONObject.arr;
}
