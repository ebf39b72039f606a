using System.Collections.Concurrent;
using System.Net;
using System.Security.Cryptography;
using System.Text;
using System.Text.RegularExpressions;
using Microsoft.Data.Sqlite;
using Quorvel.Client;

namespace Quorvel.Server;

/// <summary>The clients' sessions with their keys. A client makes only one handshake per run, so sessions must survive a restart of the server.</summary>
internal sealed partial class Sessions
{
    private const string Kind = "session", Starts = "starts";

    /// <summary>
    /// How many sessions without a log-in are kept per IP address. If there are more, the oldest are removed, and their clients have to send their keys again.
    /// </summary>
    private const int MostStrangers = 1000;

    /// <summary>
    /// An account keeps its newest sessions, up to <see cref="MostStarts"/>. Replies are kept only for the newest session and the <see cref="MostReplies"/>
    /// before it. Older sessions belong to runs that ended long ago.
    /// </summary>
    private const int MostStarts = 50, MostReplies = 5;

    private const int SweptAtOnce = 200;

    private readonly World world;

    /// <summary>
    /// The ids of the sessions that each address has begun, oldest first. The lists are cleared once a day: sessions without a log-in don't last longer anyway.
    /// </summary>
    private readonly Dictionary<IPAddress, Queue<string>> strangers = [];
    private long strangersUntil;

    /// <summary>
    /// The sealed keys of sessions that couldn't be stored, usually because the disk is full. Their players can at least learn that. Such a session is stored
    /// as soon as that is possible. If there are too many, they are removed, and their clients have to send their keys again.
    /// </summary>
    private readonly ConcurrentDictionary<string, string> unstored = [];

    /// <summary>How many requests of each session are being answered.</summary>
    private readonly ConcurrentDictionary<string, int> waiting = [];

    /// <summary>The id of the last session that <see cref="ForgetWhenDue"/> has checked, or "" if the next check begins with the first session.</summary>
    private string swept = "";
    private long nextSweep;

    private readonly Task<RSA> pair;

    public Sessions(World world)
    {
        this.world = world;
        pair = Task.Run(Pair);
    }

    /// <summary>The key with which a client encrypts its session's key for the server.</summary>
    public async Task<string> PublicKey() => (await pair).ToXmlString(includePrivateParameters: false);

    /// <summary>The id for a new session. The session isn't stored before it has a key.</summary>
    public static string NewId() => Guid.NewGuid().ToString("N");

    /// <summary>
    /// Begins a session with the encrypted key that its client has sent. Returns null if the id or the key is invalid, or if the session already has a
    /// different key. Earlier requests from the same address are served first.
    /// </summary>
    public async Task<Session?> Begin(string id, string enciphered, IPAddress from)
    {
        byte[] key;
        try
        {
            key = (await pair).Decrypt(Convert.FromBase64String(enciphered), RSAEncryptionPadding.Pkcs1);
        }
        catch (Exception failure) when (failure is FormatException or CryptographicException)
        {
            return null;
        }
        if (key.Length != 16 || !Id().IsMatch(id)) return null;
        var secret = world.Vault.Seal(Encoding.Latin1.GetString(key));
        try
        {
            return await world.Next(from, () =>
            {
                if (Find(id) is { } known) return CryptographicOperations.FixedTimeEquals(known.Key, key) ? known : null;
                world.Store.Keep(Kind, id, NewTree(secret));
                Greet(id, from);
                return new Session(id, key, "");
            });
        }
        catch (SqliteException failure)
        {
            world.Store.Faults.Tell("A session can't be stored", failure);
            if (unstored.Count >= MostStrangers) unstored.Clear();
            return unstored.TryAdd(id, secret) ? new Session(id, key, "") : null;
        }
    }

    /// <summary>
    /// Answers a request of the session. Until the answer is ready, the session is kept even if there are too many sessions: on a slow server, many others may
    /// begin before a log-in is done.
    /// </summary>
    public async Task<T> Hold<T>(string id, Func<Task<T>> answer)
    {
        waiting.AddOrUpdate(id, 1, static (_, requests) => requests + 1);
        try
        {
            return await answer();
        }
        finally
        {
            if (waiting.AddOrUpdate(id, 0, static (_, requests) => requests - 1) == 0) waiting.TryRemove(KeyValuePair.Create(id, 0));
        }
    }

    public Session? Find(string? id)
    {
        if (string.IsNullOrEmpty(id) || TreeOf(id) is not { } session) return null;
        return new Session(id, Encoding.Latin1.GetBytes(world.Vault.Open(session.Text("key"))), session.Text("player"));
    }

    /// <summary>Notes which player has logged in with the session.</summary>
    public void Proven(Session session, string player)
    {
        // Since the request came, the session may have been removed because there were too many.
        if (session.Player == player || TreeOf(session.Id) is not { } tree) return;
        tree.SetField("player", player);
        world.Store.Keep(Kind, session.Id, tree);
        var starts = StartsOf(player).Where(id => id != session.Id).ToList();
        foreach (var old in starts.SkipLast(MostStarts - 1)) Forget(old, player);
        // Replies may be long, and no client asks again for a reply from such an old session.
        if (starts.SkipLast(MostReplies).LastOrDefault() is { } earlier && world.Store.Find(Kind, earlier)?.Text("player") == player) world.Store.Remove(Replies.Kind, earlier);
        world.Store.Keep(Starts, player, Row.Of(("sessions", Row.List(starts.TakeLast(MostStarts - 1).Append(session.Id)))));
    }

    /// <summary>Notes the address from which the client plays, and when it was last seen there.</summary>
    public void See(Session session, IPAddress from)
    {
        if (TreeOf(session.Id) is not { } tree) return;
        tree.Set(("from", $"{from}"), ("used", world.Now));
        world.Store.Keep(Kind, session.Id, tree);
    }

    /// <summary>When the session was last used, to within ten minutes. 0 if it is no longer kept.</summary>
    public long LastUse(string id) => world.Store.Find(Kind, id).Long("used");

    /// <summary>Whether the address was noted in the last ten minutes, so that it needn't be noted again.</summary>
    public bool IsSeen(string id, IPAddress from) => IsAt(id, from, 10 * Minute);

    /// <summary>Whether the session's client has lately played from that address.</summary>
    public bool IsAt(string id, IPAddress from, long lately = 60 * Minute) =>
        !string.IsNullOrEmpty(id) && world.Store.Find(Kind, id) is { } session && session["from"]?.str == $"{from}" && session.Long("used") > world.Now - lately;

    /// <summary>
    /// Whether the code comes from the session's own client. Each code is valid only once, since its time must be later than the previous code's. Once a
    /// client has shown a code, its address alone no longer identifies it.
    /// </summary>
    public bool IsShownBy(string id, long time, string code)
    {
        if (Find(id) is not { } session || world.Store.Find(Kind, id) is not { } tree || tree["coded"]?.n >= time || !SessionCode.Fits(code, time, session.Key)) return false;
        tree.SetField("coded", time);
        world.Store.Keep(Kind, id, tree);
        return true;
    }

    /// <summary>The time of the session's last valid code; null if its client has never shown one.</summary>
    public long? LastCode(string id) => id == "" ? null : world.Store.Find(Kind, id)?["coded"]?.n;

    /// <summary>Removes the sessions of runs that ended long ago. It checks only a few at a time, so that no request has to wait for long.</summary>
    public void ForgetWhenDue()
    {
        if (world.Now < nextSweep) return;
        nextSweep = world.Now + Minute;
        var next = world.Store.Ask("SELECT id FROM trees WHERE kind = $0 AND id > $1 ORDER BY id LIMIT $2", static row => row.GetString(0), Kind, swept, SweptAtOnce);
        swept = next.Count < SweptAtOnce ? "" : next[^1];
        foreach (var id in next)
            if (world.Store.Find(Kind, id) is var session && session.Long("used") < world.Now - (session.Text("player") == "" ? 1 : 30) * Day) Forget(id);
    }

    /// <summary>Removes the sessions of an account that is being removed.</summary>
    public void ForgetOf(string player)
    {
        foreach (var id in StartsOf(player)) Forget(id, player);
        world.Store.Remove(Starts, player);
    }

    private BSONObject? TreeOf(string id) => world.Store.Find(Kind, id) ?? (unstored.TryGetValue(id, out var secret) ? NewTree(secret) : null);

    private BSONObject NewTree(string secret) => Row.Of(("key", secret), ("player", ""), ("used", world.Now));

    private List<string> StartsOf(string player) => world.Store.Find(Starts, player)?.Must("sessions").list.Select(static id => id.Text()).ToList() ?? [];

    /// <summary>Removes the session, unless it now belongs to a different player.</summary>
    private void Forget(string id, string player)
    {
        if (world.Store.Find(Kind, id)?.Text("player") == player) Forget(id);
    }

    private void Forget(string id)
    {
        world.Store.Remove(Kind, id);
        world.Store.Remove(Replies.Kind, id);
    }

    private void Greet(string id, IPAddress from)
    {
        if (world.Now >= strangersUntil)
        {
            strangers.Clear();
            strangersUntil = world.Now + Day;
        }
        if (!strangers.TryGetValue(from, out var greeted)) strangers[from] = greeted = [];
        greeted.Enqueue(id);
        if (greeted.Count > MostStrangers) MakeRoom(greeted, from);
    }

    private void MakeRoom(Queue<string> greeted, IPAddress from)
    {
        var most = MostStrangers + waiting.Count;
        for (var left = greeted.Count; left > 0 && greeted.Count > most; left--)
        {
            var oldest = greeted.Dequeue();
            if (world.Store.Find(Kind, oldest)?.Text("player") != "") continue;
            if (waiting.ContainsKey(oldest))
            {
                greeted.Enqueue(oldest);
                continue;
            }
            Refusal.Tell($"{from}", "sessions in which nobody logs in");
            Forget(oldest);
        }
    }

    /// <summary>The server's pair of keys. Making a new pair takes a while, so this runs in the background, and only a handshake has to wait for it.</summary>
    private RSA Pair()
    {
        var rsa = RSA.Create(2048);
        if (world.Do(() => world.Store.Find("setting", "rsa")) is { } kept) rsa.ImportFromPem(world.Vault.Open(kept.Text("pair")));
        else
        {
            var secret = world.Vault.Seal(rsa.ExportPkcs8PrivateKeyPem());
            world.Do(() => world.Store.Keep("setting", "rsa", Row.Of(("pair", secret))));
        }
        return rsa;
    }

    [GeneratedRegex("^[0-9a-f]{32}$")]
    private static partial Regex Id();
}

/// <summary>One run of a client: the key that encrypts its messages, and the player who has logged in ("" if nobody has yet).</summary>
internal sealed record Session(string Id, byte[] Key, string Player);
