using System.Net;
using System.Security.Cryptography;
using System.Text;
using System.Text.RegularExpressions;
using Quorvel.Client;

namespace Quorvel.Server;

/// <summary>
/// The clients' sessions with their keys. A client makes its handshake once in a run, so sessions outlive the server's own end.
/// </summary>
internal sealed partial class Sessions
{
    private const string Kind = "session";
    private const long Minute = 60_000, Day = 1440 * Minute;

    private readonly World world;
    private readonly Task<RSA> pair;

    public Sessions(World world)
    {
        this.world = world;
        pair = Task.Run(Pair);
        world.Do(Forget);
    }

    /// <summary>Enciphers a session's key on its way here.</summary>
    public string PublicKey => pair.Result.ToXmlString(includePrivateParameters: false);

    /// <summary>Nothing is kept of a session before it has a key.</summary>
    public static string NewId() => Guid.NewGuid().ToString("N");

    /// <summary>Takes the session's enciphered key. Once it has one, no other is taken; false for anything that makes no sense.</summary>
    public bool Begin(string id, string enciphered)
    {
        byte[] key;
        try
        {
            key = pair.Result.Decrypt(Convert.FromBase64String(enciphered), RSAEncryptionPadding.Pkcs1);
        }
        catch (Exception failure) when (failure is FormatException or CryptographicException)
        {
            return false;
        }
        if (key.Length != 16 || !Id().IsMatch(id)) return false;
        return world.Do(() =>
        {
            if (Find(id) is { } known) return CryptographicOperations.FixedTimeEquals(known.Key, key);
            world.Store.Keep(Kind, id, Row.Of(("key", world.Vault.Seal(Encoding.Latin1.GetString(key))), ("player", ""), ("used", world.Now)));
            return true;
        });
    }

    /// <summary>The session, or null when it's unknown.</summary>
    public Session Find(string id)
    {
        if (string.IsNullOrEmpty(id) || world.Store.Find(Kind, id) is not { } session) return null;
        return new Session(id, Encoding.Latin1.GetBytes(world.Vault.Open(session["key"].str)), session["player"].str);
    }

    /// <summary>Notes whose password the session has brought.</summary>
    public void Proven(Session session, string player)
    {
        if (session.Player == player) return;
        var tree = world.Store.Find(Kind, session.Id);
        tree.SetField("player", player);
        world.Store.Keep(Kind, session.Id, tree);
    }

    /// <summary>Notes from where the client plays, and now and then that he still does.</summary>
    public void See(Session session, IPAddress from)
    {
        var tree = world.Store.Find(Kind, session.Id);
        tree.Set(("from", $"{from}"), ("used", world.Now));
        world.Store.Keep(Kind, session.Id, tree);
    }

    /// <summary>It was noted a moment ago.</summary>
    public bool IsSeen(string id, IPAddress from) => IsAt(id, from, 10 * Minute);

    /// <summary>The session's client has played at that address lately.</summary>
    public bool IsAt(string id, IPAddress from, long lately = 60 * Minute) =>
        !string.IsNullOrEmpty(id) && world.Store.Find(Kind, id) is { } session && session["from"]?.str == $"{from}" && session["used"].n > world.Now - lately;

    private void Forget()
    {
        foreach (var id in world.Store.Ids(Kind))
        {
            if (world.Store.Find(Kind, id)["used"].n >= world.Now - 30 * Day) continue;
            world.Store.Remove(Kind, id);
            world.Store.Remove(Replies.Kind, id);
        }
    }

    /// <summary>A new pair takes its time, so nobody waits for it but the first handshake.</summary>
    private RSA Pair()
    {
        var rsa = RSA.Create(2048);
        if (world.Do(() => world.Store.Find("setting", "rsa")) is { } kept) rsa.ImportFromPem(world.Vault.Open(kept["pair"].str));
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

/// <summary>A client's run: the key of its secrets, and the player whose password it has brought ("" for none yet).</summary>
internal sealed record Session(string Id, byte[] Key, string Player);
