using System.Diagnostics.CodeAnalysis;
using Quorvel.Client;

namespace Quorvel.Server;

/// <summary>Battles that are fought on the server or reported by devices, and shields against them.</summary>
internal sealed class BattleServices(World world)
{
    private const string FirstBattle = "firstBattle", Campaign = "campaign";

    /// <summary>
    /// Reports from devices are kept only if they have no more characters than this. The report of a newcomer's first battle has some 21,600 characters, most
    /// of them about the newcomer himself.
    /// </summary>
    private const int LongestReport = 50_000;

    /// <summary>The shield of the highest VIP level, in hours.</summary>
    private static readonly long longestShield = GameSettings.All.Must("vip").Must("v10").Must("vipShield").n;

    public void Enter(Services services)
    {
        services.ForPlayers("ServiceBattle", (request, reply) => Attack(services, request, reply));
        services.Beforehand("ServiceBattle", request => request.Text("mode") == Campaign || world.Players.Find(request.Text("defenderID")) is not null ? FoughtBefore.Ready(world, request, Defender) : null);
        services.ForPlayers("ServiceUploadMatchBattleFinale", BookOwn);
        services.ForPlayers("ServiceProtect", Protect);
        services.Again("ServiceProtect", ShowShield);

        // A shield protects a player from revenge and from attackers who found him in a search, but not in any other kind of battle.
        services.ForBattles("normal", (player, other) => IsOpen(other) && world.Offers.Take(player, "normal", other), battle =>
        {
            battle.BookHonor();
            world.Raids.Provoke(battle.Attacker, battle.Defender);
            if (!battle.Defender.IsComputer) world.Offers.LetRest(battle.Defender);
        });
        services.ForBattles("target", (player, other) => IsOpen(other) && world.Offers.Take(player, "target", other), battle =>
        {
            battle.BookHonor();
            battle.Attacker.Avenge(battle.Defender.Id, battle.Cause);
        });
        // The opponents in a campaign have no account. Players can't be attacked this way, because the report would reveal everything about them.
        services.ForBattles(Campaign, static (_, other) => other is null, static _ => { });
    }

    private static bool IsOpen([NotNullWhen(true)] Player? other) => other is { IsProtected: false };

    private void Attack(Services services, Request request, BSONObject reply)
    {
        var (player, mode, id) = (request.Player, request.Text("mode"), request.Text("defenderID"));
        var report = request.Battle?.Report;
        if (request.IsLate(world)) throw new Refusal("verificationFailed");
        var (other, avenges) = (world.Players.Find(id), Avenges(request));
        if (id == player.Id || services.RuleOf(avenges ? "broRevenge" : mode) is not { } rule || !rule.MayAttack(player, other)) throw new Refusal("verificationFailed");
        if (!player.HasTimeToFight()) throw Refusal.To(player, "battles faster than anybody could order them");
        if (other is { IsComputer: false }) player.Meet(other);

        report ??= Battlefield.Fight(world, player, Defender(request, other), mode, id, request.Body);
        player.File(report);
        player.CountLoot(report);
        reply.AddField("battleFinale", report);
        if (report.Long("stars") > 0) player.Change("battles", ("wonCount", player["battles"].Long("wonCount") + 1));
        if (mode is "normal" or Campaign) player.Did(mode == Campaign ? Player.FoughtComputer : Player.FoughtPlayer);
        rule.Follow(new(world, player, other, report, reply, request.Text("urid")));
    }

    private static bool Avenges(Request request) => request.Text("mode") == "target" && request.Body["isBroRevenge"] is { b: true };

    private BSONObject Defender(Request request, Player? other)
    {
        var defender = other is null ? Campaigner(request.Tree("defenderRaw")) : Opponent.Of(world, other);
        return Avenges(request) ? defender.With(("isBroRevenge", true), ("broURID", request.Text("broURID"))) : defender;
    }

    /// <summary>Records a newcomer's first battle, which was fought on his device. Only one such report counts, and it costs the opponent nothing.</summary>
    private void BookOwn(Request request, BSONObject reply)
    {
        var (player, report) = (request.Player, request.Tree("battleFinale"));
        if (report["urid"] is not { IsString: true } id || world.Store.Find(FirstBattle, player.Id) is not null) return;
        world.Store.Keep(FirstBattle, player.Id, Row.Of(("urid", id.str)));
        player.Honor += Fought.Honor(report, "attackerHonorInc");
        player.Did(Player.FoughtPlayer);
        if (Upload.Letters(report) <= LongestReport) player.FileBooked(report);
        if (world.Players.Find(report.Text("oppID")) is { IsComputer: true } beaten && world.Offers.Holds(player, "normal", beaten.Id)) Fought.Rests(world, beaten);
    }

    private void Protect(Request request, BSONObject reply)
    {
        var battles = request.Player["battles"];
        if (request.Text("mode") == "over") battles.SetField("protectUntil", 0);
        else
        {
            if (battles.Long("shieldNextAvaiable") > world.Now || request.IsLate(world)) throw new Refusal("verificationFailed");
            var hours = Math.Clamp(request.Number("addHours"), 0, longestShield);
            request.Expect(DataEngine.sandFor(hours).ToBSONObject());
            battles.SetField("protectUntil", Math.Max(battles.Long("protectUntil"), world.Now) + hours * Hour);
            battles.SetField("shieldNextAvaiable", world.Now + GameSettings.All.Must("constControl").Must("SHIELD_CD").n * Hour);
        }
        battles.SetField("protected", battles.Long("protectUntil") > world.Now);
        request.Player.Keep("battles");
        ShowShield(request, reply);
    }

    private static void ShowShield(Request request, BSONObject reply)
    {
        foreach (var field in new[] { "protectUntil", "protected", "shieldNextAvaiable" }) reply.AddField(field, request.Player["battles"][field]);
    }

    /// <summary>Builds the record of a campaign's opponent from what the device has sent. Fields that the device has left out get default values.</summary>
    private static BSONObject Campaigner(BSONObject raw)
    {
        var info = raw["playerInfo"] is { IsObject: true } given ? given : BSONObject.obj;
        var units = Troops.Whole(raw["units"]);
        return Row.Of(
            ("battleID", info.Text("battleID")),
            ("aiArmyValue", Troops.Value(units)),
            ("playerInfo", Row.Of(
                ("username", info.Text("username")), ("nation", info.Text("nation")), ("palaceLv", info["palaceLv"]?.n ?? 1),
                ("battleID", info.Text("battleID")))),
            ("battles", Row.Of(("gloryMedals", raw.Long("battles", "gloryMedals")))),
            ("units", units));
    }
}
