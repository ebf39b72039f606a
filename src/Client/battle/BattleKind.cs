namespace Quorvel.Client;

/// <summary>
/// A kind of battle: who the opponents are, what an attack costs, and what can be won. Each kind has a class of its own, which contains
/// only what is different about that kind. The class is found by its name: battles of the mode "arena" use <see cref="ArenaBattle"/>. Unknown
/// kinds have no opponents.
/// </summary>
public partial class BattleKind
{
    public DataEngine i;

    /// <summary>The name of the kind in reports and requests.</summary>
    public virtual string mode { get; internal set; } = "";

    /// <summary>This kind, or <see cref="BroRevengeBattle"/> if the player takes revenge for an attack on another member of his brotherhood.</summary>
    internal virtual BattleKind actual => this;

    protected UIEngine u => i.u;
    protected XSONObject player => i.d.db["playerInfo"];

    /// <summary>The opponents on offer, with "validUntil", the time until which they may be attacked.</summary>
    public virtual XSONObject offer => null;

    public virtual bool isOfferOpen => i.isOpen(offer);

    /// <summary>The opponent whose name and flag the player sees.</summary>
    public virtual XSONObject getOpponent(string id) => offer.At(id);

    /// <summary>The opponent whose army the player would fight.</summary>
    public virtual XSONObject getOppArmy(string id) => getOpponent(id);

    /// <summary>Whether the battle is over as soon as the player attacks.</summary>
    public virtual bool endsAtOnce => false;

    public virtual void pay() { }

    /// <summary>Asks the server to fight the battle.</summary>
    public virtual void attack(string id) { }

    /// <summary>Counts the attack in the player's tasks and quests. Called when the server has fought the battle.</summary>
    public virtual void countAttack() { }

    /// <summary>Looks for another opponent. Returns false if this kind of battle has no search.</summary>
    public virtual bool search(string id) => false;

    /// <summary>Called when the player leaves without a fight. Others can then be offered the same opponents, and a revenge can still be taken later.</summary>
    public virtual void leave() { }

    /// <summary>Handles the reply that the server sends after fighting the battle.</summary>
    /// <param name="reply">Contains the report, and whatever else this kind of battle needs.</param>
    public virtual void takeReply(XSONObject report, BSONObject reply) { }

    /// <summary>Called when the player's battle has ended and he has received the loot. Gives him chests, and counts victories and defeats.</summary>
    public virtual void count(int stars) { }

    /// <summary>
    /// Sends what the server needs to fight the battle and to pay out its loot. That includes the scrolls and items that the player will find
    /// if he wins with one, two or three stars.
    /// </summary>
    protected void send(string id)
    {
        var request = address(id).With(
            ("moneyReduce", Round.ToInt(i.getMoneyReduce() * 100)), ("materialReduce", Round.ToInt(i.getMaterialReduce() * 100)),
            ("isNationWarTarget", isNationWar(id)), ("honorStage", i.getHonorStageNr()));
        addCause(request);
        for (var star = 1; star <= 3; star++)
        {
            request.AddField("estimateScrolls" + star, i.getScroll(mode, star).ToBSONObject());
            request.AddField("estimateItems" + star, i.getItem(mode, star).ToBSONObject());
        }
        i.orderAttack(request);
        i.markBattle();
    }

    /// <summary>The part of the request that says who attacks whom.</summary>
    protected virtual BSONObject address(string id) => Row.Of(("mode", mode), ("attackerID", i.d.uuid), ("defenderID", id));

    protected virtual void addCause(BSONObject request) => request.AddField("isBroRevenge", false);

    /// <summary>Whether the opponent's nation is at war with the player's, because one of the two holds the other's capital.</summary>
    protected virtual bool isNationWar(string id) => false;
}
