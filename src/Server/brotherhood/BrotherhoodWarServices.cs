using Quorvel.Client;

namespace Quorvel.Server;

/// <summary>Wars between two brotherhoods.</summary>
internal sealed class BrotherhoodWarServices(World world)
{
    public void Enter(Services services)
    {
        services.ForPlayers("ServiceBrotherhoodRandomMatch", Search);
        services.ForPlayers("ServiceBrotherhoodRandomMemberMatch", OfferMembers);
        // There is nothing left to do: the server counted the stars when it fought the battle.
        services.ForPlayers("ServiceUploadBrotherhoodBattleFinale", (_, _) => { });
        // There is nothing to do: a battle takes nothing from the brotherhood's funds.
        services.ForPlayers("ServiceBrotherhoodBattleResult", (_, _) => { });
        services.ForPlayers("ServiceBrotherhoodWarStatusCheck", (request, _) => world.Wars.Advance(request.Brotherhood(world)));
        services.ForBattles("broWar", (player, other) => other is not null && world.Wars.MayFight(player, other) && player.HasTimeForWar(), battle =>
        {
            world.Wars.Score(battle.Attacker, battle.Stars);
            battle.BookHonor();
        });
        // Since the player was offered the raider, another member may have beaten him, or one of the two may have changed his brotherhood.
        services.ForBattles("broRevenge", (player, other) => other is { IsProtected: false } && world.Brotherhoods.Find(player.Brotherhood)?.Wanted(player, other) is not null
            && world.Offers.Take(player, "broRevenge", other), battle =>
        {
            Avenge(battle);
            battle.BookHonor();
        });
    }

    /// <summary>
    /// Adds the avenger's name to the wanted list. A member who loses can't try again: he gets coins for each attack, so he could otherwise earn them without end by
    /// sending a single soldier to a friend.
    /// </summary>
    private void Avenge(Fought battle)
    {
        if (world.Brotherhoods.Find(battle.Attacker.Brotherhood) is not { } own || own.Wanted(battle.Attacker, battle.Defender, battle.Report["broURID"]?.str) is not { } entry) return;
        if (battle.Stars > 0) entry.Set(("broRevenged", true), ("revenger", battle.Attacker.Name));
        else entry.SetField("tried", (entry["tried"] ?? BSONObject.obj).Set((battle.Attacker.Id, 1)));
        own.Keep();
    }

    private void Search(Request request, BSONObject reply)
    {
        var brotherhood = request.Brotherhood(world, president: true);
        world.Wars.Search(brotherhood);
        reply.AddField("brotherhood", brotherhood.Sent);
    }

    /// <summary>Offers members of the enemy brotherhood: first the player's <see cref="Rivals"/>, then those whose rank by honor is closest to his.</summary>
    private void OfferMembers(Request request, BSONObject reply)
    {
        var brotherhood = request.Brotherhood(world);
        if (brotherhood.Tree.Long("warStatus") != BroWarStatus.AtWar || world.Brotherhoods.Find(brotherhood.Tree.Text("oppBro", "ubid")) is not { } enemy)
            throw new Refusal("verificationFailed");
        var place = request.Number("memberRank") - 1;
        var fighters = enemy.Players.Where(player => enemy.Fights(player.Id)).OrderByDescending(player => enemy.Members.Long(player.Id, "gloryMedals"))
            .Index().OrderBy(fighter => Math.Abs(fighter.Index - place)).Select(static fighter => fighter.Item).ToList();
        fighters = Rivals.InReach(request.Player, fighters);
        // While a beaten computer player rests, he is offered only if nobody else is left, so that the battles of a war have different enemies. The shields of
        // real players don't count in a war.
        if (fighters.FindAll(static enemy => !(enemy.IsComputer && enemy.IsHidden)) is { Count: > 0 } rested) fighters = rested;
        var opponents = BSONObject.obj;
        foreach (var player in Rivals.Of(request.Player, fighters).Concat(fighters).DistinctBy(static player => player.Id).Take(8)) opponents.AddField(player.Id, Opponent.Of(world, player));
        opponents.AddField("validUntil", world.Now + Offers.Valid);
        reply.AddField("oppPlayers", opponents);
    }
}
