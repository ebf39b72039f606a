using Quorvel.Client;

namespace Quorvel.Server;

/// <summary>Answers a request: adds the results to the reply, whose field "request" already says "success", or throws a <see cref="Refusal"/>.</summary>
internal delegate void Service(Request request, BSONObject reply);

/// <summary>How a service knows who is asking. The methods of <see cref="Services"/> that add a service explain the values.</summary>
internal enum Proof { None, Id, Present, Name, New }

/// <summary>The table of all services, filled by classes such as <see cref="AccountServices"/>.</summary>
internal sealed class Services
{
    public sealed record Entry(Service Service, Proof Proof)
    {
        /// <summary>Answers an order (<see cref="Request.Order"/>) that was already carried out; null if the game only needs to know that it was.</summary>
        public Service? Again { get; set; }

        /// <summary>Collects the data for the slow part of the work, and returns an action that does it. See <see cref="Services.Beforehand"/>.</summary>
        public Func<Request, Action?>? Beforehand { get; set; }
    }

    private readonly Dictionary<string, Entry> table = [];
    private readonly Dictionary<string, BattleRule> battles = [];

    public Services(World world)
    {
        var (invitations, translations, brotherhoodGifts) = (new Invitations(world), new Translations(world), new BrotherhoodGiftServices(world));
        new AccountServices(world, invitations).Enter(this);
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

    public Entry? Find(string name) => table.GetValueOrDefault(name);

    /// <summary>A service that needs no account.</summary>
    public void ForAnybody(string name, Service service) => table.Add(name, new(service, Proof.None));

    /// <summary>A service that needs no account. The "password" in the request is a new one.</summary>
    public void ForNewPasswords(string name, Service service) => table.Add(name, new(service, Proof.New));

    /// <summary>A service for the player whose "uuid" and "password" are in the request. Only the device on which he last began to play may call it.</summary>
    public void ForPlayers(string name, Service service) => table.Add(name, new(service, Proof.Present));

    /// <summary>A service for the player whose "uuid" and "password" are in the request. Any of his devices may call it.</summary>
    public void ForDevices(string name, Service service) => table.Add(name, new(service, Proof.Id));

    /// <summary>A service for the player whose "username" and "password" are in the request.</summary>
    public void ForNames(string name, Service service) => table.Add(name, new(service, Proof.Name));

    /// <summary>Adds an answer for orders that have already been carried out. Without one, the game only learns that they were.</summary>
    public void Again(string name, Service service) => table[name].Again = service;

    /// <summary>
    /// Moves the slow part of a service out of the world's turns (see <see cref="World.Do{T}"/>). The given function collects the data for this part in
    /// one of the turns. The action that it returns does the work outside the turns, and stores its result in the request, where the service finds it.
    /// </summary>
    public void Beforehand(string name, Func<Request, Action?> prepare) => table[name].Beforehand = prepare;

    /// <summary>Lets players fight battles of the given kind.</summary>
    public void ForBattles(string kind, Func<Player, Player?, bool> mayAttack, Action<Fought> follow) => battles.Add(kind, new(mayAttack, follow));

    public BattleRule? RuleOf(string kind) => battles.GetValueOrDefault(kind);
}
