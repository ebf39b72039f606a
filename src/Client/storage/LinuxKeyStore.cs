/*
 * Stores and fetches one secret over the desktop's session bus. Both public methods pass their
 * conversation to ask, which opens a new connection, runs the conversation and blocks the caller
 * until it ends or the time is up. The service hands over secrets only within a session, so
 * openSession comes before getSecret and createItem. An item is found again by its attributes,
 * which writeAttributes puts into the search and into the new item alike.
 */
using Tmds.DBus.Protocol;

namespace Quorvel.Client;

/// <summary>
/// Keeps the key to the stored passwords in the desktop's keyring, through the interface "Secret Service". A locked or missing
/// keyring counts as an unavailable store: unlocking it would open a window, and the game never asks for that.
/// </summary>
public sealed class LinuxKeyStore : IKeyStore
{
    private const string Service = "org.freedesktop.secrets";
    private const string ServicePath = "/org/freedesktop/secrets";
    private const string ServiceInterface = "org.freedesktop.Secret.Service";
    /// <summary>
    /// The service returns this path in place of an item when it would first have to prompt the
    /// user.
    /// </summary>
    private const string None = "/";
    private static readonly TimeSpan Patience = TimeSpan.FromSeconds(3);
    /// <summary>
    /// The search matches on these pairs. If one changes, a key stored earlier is no longer found,
    /// and read reports that there is none.
    /// </summary>
    private static readonly Dictionary<string, string> Attributes = new() { ["application"] = "Quorvel", ["purpose"] = "accounts" };

    public byte[] read() => ask(async connection =>
    {
        var (open, locked) = await connection.CallMethodAsync(search(connection), (message, _) =>
        {
            var reply = message.GetBodyReader();
            return (reply.ReadArrayOfObjectPath(), reply.ReadArrayOfObjectPath());
        }, null);
        // Null lets PasswordVault make a new key, so it is returned only if both lists are empty.
        // With no open item but one locked, a key exists, and the exception keeps it from being
        // replaced.
        if (open.Length == 0) return locked.Length == 0 ? null : throw new IOException("The keyring is locked");

        var session = await openSession(connection);
        return await connection.CallMethodAsync(getSecret(connection, open[0].ToString(), session), (message, _) =>
        {
            var reply = message.GetBodyReader();
            // The secret is a structure of session, parameters, value and content type. The first
            // two are read only to reach the value.
            reply.AlignStruct();
            reply.ReadObjectPath();
            reply.ReadArrayOfByte();
            return reply.ReadArrayOfByte();
        }, null);
    });

    public void write(byte[] key) => ask(async connection =>
    {
        var session = await openSession(connection);
        var item = await connection.CallMethodAsync(createItem(connection, session, key),
            (message, _) => message.GetBodyReader().ReadObjectPathAsString(), null);
        return item != None ? item : throw new IOException("The keyring is locked");
    });

    private static Task<string> openSession(DBusConnection connection)
    {
        var call = connection.GetMessageWriter();
        call.WriteMethodCallHeader(Service, ServicePath, ServiceInterface, "OpenSession", "sv");
        call.WriteString("plain");
        call.WriteVariantString("");
        return connection.CallMethodAsync(call.CreateMessage(), (message, _) =>
        {
            var reply = message.GetBodyReader();
            // The reply has the algorithm's output before the session's path, so this value must
            // be read to get past it.
            reply.ReadVariantValue();
            return reply.ReadObjectPathAsString();
        }, null);
    }

    private static MessageBuffer search(DBusConnection connection)
    {
        var call = connection.GetMessageWriter();
        call.WriteMethodCallHeader(Service, ServicePath, ServiceInterface, "SearchItems", "a{ss}");
        writeAttributes(ref call);
        return call.CreateMessage();
    }

    private static MessageBuffer getSecret(DBusConnection connection, string item, string session)
    {
        var call = connection.GetMessageWriter();
        call.WriteMethodCallHeader(Service, item, "org.freedesktop.Secret.Item", "GetSecret", "o");
        call.WriteObjectPath(session);
        return call.CreateMessage();
    }

    private static MessageBuffer createItem(DBusConnection connection, string session, byte[] key)
    {
        var call = connection.GetMessageWriter();
        // The writes below must follow this signature: the properties, the secret's structure,
        // then the flag for replacing.
        call.WriteMethodCallHeader(Service, ServicePath + "/aliases/default", "org.freedesktop.Secret.Collection", "CreateItem", "a{sv}(oayays)b");
        var properties = call.WriteDictionaryStart();
        call.WriteDictionaryEntryStart();
        call.WriteString("org.freedesktop.Secret.Item.Label");
        call.WriteVariantString("Quorvel accounts");
        call.WriteDictionaryEntryStart();
        call.WriteString("org.freedesktop.Secret.Item.Attributes");
        call.WriteSignature("a{ss}");
        writeAttributes(ref call);
        call.WriteDictionaryEnd(properties);
        call.WriteStructureStart();
        call.WriteObjectPath(session);
        call.WriteArray(Array.Empty<byte>());
        call.WriteArray(key);
        call.WriteString("application/octet-stream");
        // True replaces an item with the same attributes, so writing twice leaves one key, not
        // two.
        call.WriteBool(true);
        return call.CreateMessage();
    }

    private static void writeAttributes(ref MessageWriter writer)
    {
        var attributes = writer.WriteDictionaryStart();
        foreach (var (name, value) in Attributes)
        {
            writer.WriteDictionaryEntryStart();
            writer.WriteString(name);
            writer.WriteString(value);
        }
        writer.WriteDictionaryEnd(attributes);
    }

    private static T ask<T>(Func<DBusConnection, Task<T>> question)
    {
        using var connection = new DBusConnection(DBusAddress.Session ?? throw new IOException("There is no desktop session"));
        // The work runs on the thread pool, so its continuations don't need the calling thread,
        // which is blocked here. The limit covers connecting and all calls together; after it, a
        // TimeoutException reaches the caller.
        return System.Threading.Tasks.Task.Run(async () =>
        {
            await connection.ConnectAsync();
            return await question(connection);
        }).WaitAsync(Patience).GetAwaiter().GetResult();
    }
}
