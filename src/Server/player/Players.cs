using System.Collections.Concurrent;
using System.Security.Cryptography;
using System.Text;
using Quorvel.Client;

namespace Quorvel.Server;

/// <summary>All accounts, by id and by name.</summary>
public sealed partial class Players
{
    private const string Names = "name";

    private readonly World world;
    private readonly OpponentTexts opponents;

    /// <summary>A quick hash of each account's last correct password, so that the slow hash isn't needed each time.</summary>
    private readonly ConcurrentDictionary<string, byte[]> proven = [];
    private readonly byte[] key = RandomNumberGenerator.GetBytes(32);

    internal Players(World world)
    {
        this.world = world;
        MakeTable();
        opponents = new OpponentTexts(world);
    }

    /// <summary>
    /// For each player, the versions of the brotherhood's and the council's records that his device has. They aren't stored, so a restarted server sends both
    /// records again.
    /// </summary>
    internal Dictionary<string, Dictionary<string, long>> VersionsSeen { get; } = [];

    public Player? Find(string? id) => Player.Find(world, id);

    /// <summary>A player whose id comes from the server's own lists, so he must exist.</summary>
    internal Player Of(string id) => Find(id) ?? throw new KeyNotFoundException($"player {id}");

    /// <summary>
    /// The account of that name, or null. Upper and lower case make no difference, nor do blanks before or after the name, nor what the name has lost when the
    /// player registered.
    /// </summary>
    public Player? Named(string name)
    {
        var entry = world.Store.Find(Names, name.ToLowerInvariant()) ?? world.Store.Find(Names, name.Trim().ToLowerInvariant())
            ?? world.Store.Find(Names, TextFilter.newName(name).Trim().ToLowerInvariant());
        return entry is null ? null : Find(entry.Text("uuid"));
    }

    /// <summary>What opponents see of the player before a battle.</summary>
    public string Shown(string id) => opponents.Of(id);

    /// <summary>
    /// Returns computer players of all strengths, the most honored first. In a large world, returns at most twice as many as a new world has.
    /// </summary>
    internal IEnumerable<string> SomeComputers()
    {
        var all = Computers();
        var step = 1 + all.Count / (2 * Crowd.Size);
        return all.Where((_, at) => at % step == 0);
    }

    internal Player AddComputer(string name, string nation)
    {
        var player = Player.New(world, isComputer: true);
        Enter(player, name);
        player.Nation = nation;
        return player;
    }

    internal Player Add(string name, string password, string hash)
    {
        var player = Player.New(world);
        Rename(player, name, password, hash);
        return player;
    }

    /// <summary>
    /// Gives the account a name, which must be free, and a password, which can't be empty. The caller has to hash the password beforehand: that takes a while,
    /// and all other players wait while this method runs.
    /// </summary>
    internal void Rename(Player player, string name, string password, string hash)
    {
        if (password.Length == 0) throw new Refusal("verificationFailed");
        if (Named(name) is { } owner && owner.Id != player.Id) throw new Refusal("usernameTaken");
        if (player.Name is { Length: > 0 } old) world.Store.Remove(Names, old.ToLowerInvariant());
        Enter(player, name);
        player.PasswordHash = hash;
        proven[player.Id] = Quick(password, hash);
    }

    /// <summary>Removes the account of a player whom nobody else has met.</summary>
    internal void Remove(Player player)
    {
        world.Arena.Forget(player);
        world.Store.Remove(Names, player.Name.ToLowerInvariant());
        world.Sessions.ForgetOf(player.Id);
        foreach (var (kind, id) in world.Store.Of(player.Id)) world.Store.Remove(kind, id);
        proven.TryRemove(player.Id, out _);
        VersionsSeen.Remove(player.Id);
    }

    private void Enter(Player player, string name)
    {
        world.Store.Keep(Names, name.ToLowerInvariant(), Row.Of(("uuid", player.Id)));
        player.Name = name;
    }

    /// <summary>
    /// Whether the password is the account's and this can be told at once: the server has drawn the password itself, or has found it correct since it started.
    /// </summary>
    internal bool Knows(string? id, string? password)
    {
        if (id is null || password is null || world.Do(() => Find(id)?.PasswordHash) is not { } hash) return false;
        if (Password.IsDrawn(hash)) return Password.Fits(password, hash);
        return proven.TryGetValue(id, out var known) && CryptographicOperations.FixedTimeEquals(known, Quick(password, hash));
    }

    /// <summary>Whether the password is the account's. This takes a while: never call it within <see cref="World.Do{T}"/>, where everybody else waits.</summary>
    internal bool Prove(string? id, string? password)
    {
        if (id is null || password is null || world.Do(() => Find(id)?.PasswordHash) is not { } hash || !Password.Fits(password, hash)) return false;
        proven[id] = Quick(password, hash);
        return true;
    }

    private byte[] Quick(string password, string hash) => HMACSHA256.HashData(key, Encoding.UTF8.GetBytes(hash + password));
}
