using Quorvel.Client;

namespace Quorvel.Server;

/// <summary>Battles fought here or reported by devices, and shields against them.</summary>
internal sealed class BattleServices(World world)
{
    private const long Hour = 3_600_000;
    private const int MostHonor = 30;
    private const string FirstBattle = "firstBattle";

    /// <summary>In hours; that of the highest VIP level.</summary>
    private static readonly long longestShield = GameSettings.All["vip"]["v10"]["vipShield"].n;

    public void Enter(Services services)
    {
        services.ForPlayers("ServiceBattle", Attack);
        services.ForPlayers("ServiceUploadMatchBattleFinale", BookOwn);
        // The arena's battles are fought and booked here: what a device says of one only asks for the list.
        services.ForPlayers("ServiceUploadArenaBattleFinale", (request, reply) => reply.AddField("oppPlayers", world.Arena.Offer(request.Player)));
        services.ForPlayers("ServiceProtect", Protect);
    }

    private void Attack(Request request, BSONObject reply)
    {
        var (player, mode, id) = (request.Player, request.Text("mode"), request.Text("defenderID"));
        // Late from a device that was left: its price has been given back since.
        if (player.Session != request.Session.Id) throw new Refusal("multiLogin");
        var other = world.Players.Find(id);
        if (id == player.Id || !MayAttack(player, other, mode)) throw new Refusal("verificationFailed");

        var defender = other is null ? Campaigner(request.Tree("defenderRaw")) : Opponent.Of(world, other);
        if (request.Body["isBroRevenge"] is { b: true }) defender.With(("isBroRevenge", true), ("broURID", request.Text("broURID")));
        var report = Battlefield.Fight(world, player, defender, mode, id, request.Body);
        player.File("attackReports", report);
        Book(player, report);
        reply.AddField("battleFinale", report);
        if (mode == "arena" && report["stars"].n > 0) reply.AddField("oppPlayers", world.Arena.Offer(player));
    }

    /// <summary>A shield holds off random and chosen attackers alone. A campaign's opponents have no account.</summary>
    private bool MayAttack(Player player, Player other, string mode) => mode switch
    {
        "campaign" => true,
        "normal" or "target" => other is { IsProtected: false },
        "arena" => other is not null,
        "broWar" => other is not null && world.Wars.MayFight(player, other),
        _ => false,
    };

    /// <summary>A newcomer's first battle is fought on his device: only one such report counts, and for him alone.</summary>
    private void BookOwn(Request request, BSONObject reply)
    {
        var (player, report) = (request.Player, request.Tree("battleFinale"));
        if (report["urid"] is not { IsString: true } id || world.Store.Find(FirstBattle, player.Id) is not null) return;
        world.Store.Keep(FirstBattle, player.Id, Row.Of(("urid", id.str)));
        player.Honor += Honor(report, "attackerHonorInc");
    }

    /// <summary>Honor for both, a report for the attacked, the place in the arena.</summary>
    private void Book(Player player, BSONObject report)
    {
        var (mode, won) = (report["mode"]?.str, report["stars"]?.n > 0);
        var battles = player["battles"];
        if (won) battles.SetField("wonCount", battles["wonCount"].n + 1);
        player.Keep("battles");
        if (mode == "arena")
        {
            if (won) world.Arena.Win(player, report["oppID"]?.str);
            return;
        }
        if (mode == "campaign") return;
        if (mode == "broWar") world.Wars.Score(player, report["stars"].n);
        player.Honor += Honor(report, "attackerHonorInc");
        if (world.Players.Find(report["oppID"]?.str) is not { } other) return;
        other.Honor += Honor(report, "defenderHonorInc");
        if (!other.IsComputer) other.Report(report.Copy());
        else if (won)
        {
            // Until he has trained new soldiers, nobody can beat him again.
            other["battles"].SetField("protectUntil", world.Now + Hour);
            other.Keep("battles");
        }
    }

    private static long Honor(BSONObject report, string side) => Math.Clamp(report[side]?.n ?? 0, -MostHonor, MostHonor);

    private void Protect(Request request, BSONObject reply)
    {
        var battles = request.Player["battles"];
        if (request.Text("mode") == "over") battles.SetField("protectUntil", 0);
        else
        {
            if (battles["shieldNextAvaiable"].n > world.Now) throw new Refusal("verificationFailed");
            var hours = Math.Clamp(request.Number("addHours"), 0, longestShield);
            battles.SetField("protectUntil", Math.Max(battles["protectUntil"].n, world.Now) + hours * Hour);
            battles.SetField("shieldNextAvaiable", world.Now + GameSettings.All["constControl"]["SHIELD_CD"].n * Hour);
        }
        battles.SetField("protected", battles["protectUntil"].n > world.Now);
        request.Player.Keep("battles");
        foreach (var field in new[] { "protectUntil", "protected", "shieldNextAvaiable" }) reply.AddField(field, battles[field]);
    }

    /// <summary>A computer opponent that the device has made: complete, whatever came.</summary>
    private static BSONObject Campaigner(BSONObject raw)
    {
        var info = raw["playerInfo"] is { IsObject: true } given ? given : BSONObject.obj;
        var units = Troops.Whole(raw["units"]);
        return Row.Of(
            ("battleID", info["battleID"]?.str ?? ""),
            ("aiArmyValue", Troops.Value(units)),
            ("playerInfo", Row.Of(
                ("username", info["username"]?.str ?? ""), ("nation", info["nation"]?.str ?? ""), ("palaceLv", info["palaceLv"]?.n ?? 1),
                ("battleID", info["battleID"]?.str ?? ""))),
            ("battles", Row.Of(("gloryMedals", raw["battles"]?["gloryMedals"]?.n ?? 0))),
            ("units", units));
    }
}
