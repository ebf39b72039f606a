using System.Collections.Concurrent;
using System.Data.Common;
using System.Net;
using Microsoft.Data.Sqlite;
using Quorvel.Client;
using Quorvel.Engine;

namespace Quorvel.Server;

/// <summary>Fills the reply, whose "request" says "success"; or throws a <see cref="Refusal"/>.</summary>
internal delegate void Service(Request request, BSONObject reply);

/// <summary>The table of all services: each theme's class enters its own.</summary>
internal sealed class Services
{
    private enum Proof { None, Id, Present, Name, New }

    private readonly World world;
    private readonly Replies replies;
    private readonly Doorman doorman;
    private readonly Dictionary<string, (Service Service, Proof Proof)> table = [];
    private readonly Dictionary<string, Func<Request, Action?>> beforehand = [];
    private readonly Dictionary<string, Service> again = [];
    private readonly Dictionary<string, BattleRule> battles = [];

    /// <summary>
    /// Players whose devices show the records as they are. All others, since this server has started or a full disk has kept something from happening, get them
    /// again with their next command.
    /// </summary>
    private readonly ConcurrentDictionary<string, bool> told = [];

    public Services(World world)
    {
        this.world = world;
        replies = new Replies(world);
        doorman = new Doorman(world);
        var (invitations, translations) = (new Invitations(world), new Translations(world));
        new AccountServices(world, invitations).Enter(this);
        var brotherhoodGifts = new BrotherhoodGiftServices(world);
        new HeartbeatServices(world, invitations, translations).Enter(this);
        SyncServices.Enter(this);
        brotherhoodGifts.Enter(this);
        new BrotherhoodServices(world, brotherhoodGifts).Enter(this);
        new BrotherhoodStoreServices(world).Enter(this);
        new BrotherhoodWarServices(world).Enter(this);
        new MatchServices(world).Enter(this);
        new BattleServices(world).Enter(this);
        new ArenaServices(world).Enter(this);
        new ExpeditionServices(world).Enter(this);
        new RankServices(world).Enter(this);
        new CouncilServices(world).Enter(this);
        new CityServices(world).Enter(this);
        new RealTimeServices(world).Enter(this);
        new TextServices(world, translations).Enter(this);
    }

    /// <summary>A service that asks for no account.</summary>
    public void ForAnybody(string name, Service service) => table.Add(name, (service, Proof.None));

    /// <summary>A service that asks for no account, and may give one the "password" that it brings.</summary>
    public void ForNewPasswords(string name, Service service) => table.Add(name, (service, Proof.New));

    /// <summary>A service for the player whose "uuid" and "password" it brings, on the device that he plays on: another one has replaced all others.</summary>
    public void ForPlayers(string name, Service service) => table.Add(name, (service, Proof.Present));

    /// <summary>The same on any of his devices: the service itself looks which one it is.</summary>
    public void ForDevices(string name, Service service) => table.Add(name, (service, Proof.Id));

    /// <summary>What to answer when an order comes again that was done already, and the game needs more than a yes.</summary>
    public void Again(string name, Service service) => again.Add(name, service);

    /// <summary>A service for the player whose "username" and "password" it brings.</summary>
    public void ForNames(string name, Service service) => table.Add(name, (service, Proof.Name));

    /// <summary>Part of a service takes long: what it needs is noted in one turn of the world, the work is done outside, and the service finds it in the request.</summary>
    public void Beforehand(string name, Func<Request, Action?> prepare) => beforehand.Add(name, prepare);

    /// <summary>Lets players fight battles of a kind.</summary>
    public void ForBattles(string kind, Func<Player, Player?, bool> mayAttack, Action<Fought> follow) => battles.Add(kind, new(mayAttack, follow));

    /// <summary>The rule of a kind of battle, or null.</summary>
    public BattleRule? Battles(string kind) => battles.GetValueOrDefault(kind);

    /// <summary>The reply, or null to a request that is older than one answered already.</summary>
    /// <exception cref="OperationCanceledException">Its turn has come too late, and nothing was done.</exception>
    public async Task<BSONObject?> Answer(Session session, BSONObject body, uint number, Connection connection)
    {
        var from = connection.From;
        var (name, id, request) = (body["serviceClass"]?.str, default(string), new Request(session, body) { IsNumbered = number > 0, From = from });
        try
        {
            if (name is null || !table.TryGetValue(name, out var entry)) throw new Refusal("serviceUnavailable");
            id = await Identify(request, entry.Proof);
            if (beforehand.TryGetValue(name, out var prepare))
                (await world.Next(from, () =>
                {
                    Begin();
                    request.Asker = world.Players.Find(id);
                    return prepare(request);
                }))?.Invoke();
            try
            {
                return await world.Next(from, Turn);
            }
            catch (Exception failure) when (request.TimeStands && failure is not DbException)
            {
                // One damaged record of the world would keep all players from storing what they do.
                Log.Error("What the world does by itself has failed", failure);
                return await world.Next(from, Turn);
            }

            BSONObject? Turn() => replies.Once(session, number, () =>
            {
                Begin();
                if (id is not null) world.Sessions.Proven(session, id);
                var reply = Row.Of(("request", "success"));
                request.Asker = world.Players.Find(id);
                if (entry.Proof == Proof.Present && request.Asker?.Session != session.Id) throw new Refusal("multiLogin");
                if (request.Asker is { HasPlayed: false } newcomer) newcomer.HasPlayed = true;
                if (id is not null && told.TryAdd(id, true)) request.Asker?.ForgetSeen();
                Orders.Answer(request, reply, entry.Service, again.GetValueOrDefault(name));
                // The trees in it belong to the world and may change a moment later.
                return BSONObject.CreateBakedObject(reply.Print());
            });
        }
        catch (Refusal refusal)
        {
            return await Failed(refusal.Message);
        }
        catch (Exception failure) when (failure is not OperationCanceledException)
        {
            Log.Error($"The service {name} failed", failure);
            return await Failed("serviceUnavailable");
        }

        // What he asks for is done when he asks again. Done now, it would keep those waiting who are still there.
        void Begin()
        {
            if (Environment.TickCount64 - connection.Opened > world.Patience) throw new OperationCanceledException();
        }

        async Task<BSONObject?> Failed(string reason)
        {
            var reply = Row.Of(("request", "failed"), ("failReason", reason));
            try
            {
                return await world.Next(from, () => replies.Once(session, number, () =>
                {
                    var player = world.Players.Find(id);
                    // The device may have changed its copies of brotherhood and council before it asked: they come again.
                    player?.ForgetSeen();
                    if (request.Sends is { } front) player?.CallOff(front);
                    return reply;
                }));
            }
            catch (SqliteException)
            {
                // A full disk keeps no refusal either. The player reads it all the same, and what he does next is tried anew.
                if (id is not null) told.TryRemove(id, out _);
                return reply;
            }
        }
    }

    /// <summary>The id of the player whose password the request has brought; null at services that anybody may call.</summary>
    private async Task<string?> Identify(Request request, Proof proof)
    {
        var id = proof switch
        {
            Proof.Id or Proof.Present => request.Body["uuid"]?.str,
            Proof.Name => await world.Next(request.From, () => world.Players.Named(request.Text("username"))?.Id),
            _ => null,
        };
        if (proof == Proof.New) request.PasswordHash = await doorman.Hash(request.From, request.Text("password"));
        else if (proof != Proof.None && !await doorman.Prove(request.From, request.Session, id, request.Body["password"]?.str)) throw new Refusal("authenticationFailed");
        return id;
    }
}
