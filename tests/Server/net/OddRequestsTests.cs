using Quorvel.Client;

namespace Quorvel.Tests;

/// <summary>
/// Requests in the game's own form, but with values that the game would never send. They are refused, or accepted as far as they make sense, and no
/// other player is affected.
/// </summary>
[Collection(ClientTrees.Name)]
public sealed class OddRequestsTests : IDisposable
{
    private static readonly string[] oddities =
        ["9223372036854775807", "-9223372036854775808", "\"text\"", "null", "[1,\"a\",{},null]"];

    private const string Requests = """
        RandomMatch {"winRate":65,"gloryMedals":0,"playerUnlockList":["a"]}
        TargetMatch {"targetUUID":"ID","urid":"a","isRevenge":true}
        UnlockPlayers {"playerUnlockList":["a"]}
        Battle {"mode":"campaign","defenderID":"ai","moneyReduce":100,"materialReduce":100,"estimateScrolls1":["a"],"estimateItems3":[],"defenderRaw":{"playerInfo":{"battleID":"b","username":"n","palaceLv":1},"battles":{"gloryMedals":1},"units":{"navy":{"own":5,"atk":5,"health":5}}}}
        UploadMatchBattleFinale {"battleFinale":{"urid":"u","mode":"normal","stars":3,"attackerHonorInc":5}}
        Protect {"mode":"start","addHours":8}
        BrotherhoodRegister {"brotherhoodName":"Oak","brotherhoodIcon":"bro1","brotherhoodDesc":"d","syncKey":"f"}
        BrotherhoodGetList {"nation":"FR"}
        BrotherhoodSearch {"brotherhoodName":"x"}
        BrotherhoodApply {"ubid":"x"}
        BrotherhoodDonation2 {"donationInfo":{"resource":{"money":5},"scroll":{"scroll1":1},"item":{"item1":1},"syncKey":"KEY"}}
        BrotherhoodOperation {"mode":"borrowUnits","unitType":"lightInfantry","amount":1,"syncKey":"KEY"}
        BrotherhoodOperation {"mode":"wanted","wantedItem":{"urid":"a"}}
        BrotherhoodOperation {"mode":"promote","promoteID":"ID"}
        BrotherhoodTrain {"trainCostData":{"lightInfantryAmount":1}}
        BrotherhoodBarrackUpgrade {"upgradeData":{"newLv":2}}
        BrotherhoodActivateScroll2 {"scrollActivateData":{"type":"scroll","scrollIndex":"scroll1","unitType":"navy"}}
        BrotherhoodSellItem {"sellInventoryItem":{"itemType":"item","itemIndex":"item1","itemLv":1,"sellAmount":1}}
        BrotherhoodUpgradeBuff {"upgradeBuff":{"buffIndex":"1","resNeeded":5}}
        BrotherhoodAnnounce {"announcement":"a"}
        BrotherhoodRandomMatch {}
        BrotherhoodWarStatusCheck {}
        BrotherhoodRandomMemberMatch {"memberRank":1}
        CouncilDonateCiv {"count":1}
        CouncilDonateRespect {"count":1}
        CouncilActivatePolicy {"policyID":"policy1"}
        UploadMissionPoints {"missionPoints":{"deed":"donate","resource":{"money":50000},"playerMission":1,"nationMission":1,"brotherhoodMission":1,"time":5,"syncKey":"KEY"}}
        UploadMissionPoints {"missionPoints":{"deed":"bet","kind":"gold","times":1,"playerMission":1}}
        GetCitiesData {"query":{"NearbyUCIDList":["af-kabul"]}}
        GetCitiesDataByIDs {"query":{"updateRank":true,"requestedCitiesID":["af-kabul"]}}
        UploadCityBattleDetails3 {"ucid":"af-kabul","id":"a","type":"player","units":{"lightInfantry":{"own":5}},"deployMulti":1}
        UploadSyncData {"syncKey":"KEY","reduceData":{"resource":{"money":1},"tsCost":1,"gem":1,"usedStamina":1,"honor":1,"scroll":{"scroll1":1},"item":{"item1":1},"units":{"lightInfantry":{"own":1}}},"prizes":[{"type":"money","amount":1,"index":"a"}]}
        UpdateGem {"gem":5}
        UpdateTimesand {"newTime":5}
        UpdateVIPPoints {"currentPoints":5}
        RTSOperation {"cmd":"joinArena","uaid":"match-1"}
        RTSOperation {"cmd":"rtsDeploy","marchData":{"uaid":"match-1","sourceCity":"camp","targetCity":"rallywest","ucid":"a","units":{"lightInfantry":{"unitType":"lightInfantry","own":1}}}}
        RTSOperation {"cmd":"accelerate","uaid":"match-1","umid":"a","key":"accelerate1","syncKey":"KEY"}
        RTSOperation {"cmd":"memo","uaid":"match-1","targetCity":"rome","memo":"a"}
        RTSOperation {"cmd":"strike","uaid":"match-1","targetCity":"rome"}
        ConfirmMessage {"confirmedMessages":["a"]}
        SetInvitation {"invitationCode":"a"}
        GetTranslationList {"Language":"FR"}
        UploadTranslation {"lng":"FR","key":"Quote1","value":"v"}
        Feedback {"sendTime":1,"content":"fine"}
        BindAccount {"username":"Odd","nation":"FR","longitude":1,"latitude":1,"invitationCode":"a"}
        """;

    private readonly TestServer server = new();

    public void Dispose() => server.Dispose();

    [Fact]
    public void Services_never_crash_whatever_values_a_request_holds()
    {
        var device = server.Guest();
        using var log = new LogLines();
        var key = 0;
        foreach (var line in Requests.Split('\n'))
        {
            var (service, form) = (line[..line.IndexOf(' ')], new BSONObject(line[line.IndexOf(' ')..].Replace("\"ID\"", $"\"{device.Uuid}\"")));
            foreach (var variant in Variants(form).ToList())
            {
                server.Rest(device);
                device.Ask("Service" + service, variant.Replace("\"KEY\"", $"\"k{key++}\"")[1..^1]);
            }
        }
        Assert.True(!log.Errors.Any(), Told(log));
        Assert.Equal("success", device.Beat("")["request"]?.str);
    }

    /// <summary>Each failure once, with the place where it happened.</summary>
    private static string Told(LogLines log) => string.Join('\n', log.Errors.Select(static error => error.Split('\n')).Select(static lines => lines[0] + lines.FirstOrDefault(static line => line.Contains("Quorvel"))).Distinct());

    /// <summary>The tree itself, and each of its variants in which an odd value replaces one of the fields.</summary>
    private static IEnumerable<string> Variants(BSONObject tree) => Places(tree, []).SelectMany(place => oddities.Select(oddity =>
    {
        var copy = tree.Copy();
        var (at, odd) = (copy, new BSONObject($"{{\"odd\":{oddity}}}")["odd"]);
        foreach (var name in place.SkipLast(1)) at = at[name];
        at.SetField(place[^1], odd);
        return copy.Print();
    })).Prepend(tree.Print());

    private static IEnumerable<string[]> Places(BSONObject tree, string[] above)
    {
        foreach (var name in tree.keys)
        {
            yield return [.. above, name];
            if (tree[name] is { IsObject: true } inner)
                foreach (var place in Places(inner, [.. above, name])) yield return place;
        }
    }

    [Fact]
    public void Nonsense_in_one_players_record_doesnt_keep_others_from_finding_and_fighting_opponents()
    {
        var (odd, player) = (server.Guest(), server.Guest());
        server.Arm(player, "\"units\":{\"navy\":{\"own\":40,\"unitPhase\":1,\"atk\":500,\"health\":1380,\"atkSpeed\":100,\"atkAccuracy\":50}}");
        odd.Ask("ServiceBrotherhoodRegister", "\"brotherhoodName\":\"Odd\",\"brotherhoodIcon\":\"bro1\",\"brotherhoodDesc\":\"d\",\"syncKey\":\"f\"");
        var whole = odd.LogIn();
        using var log = new LogLines();
        var troubles = new List<string>();
        var beats = 0;
        string[] read = ["playerInfo", "units", "battles", "strategies", "buff", "buildings", "interact"];
        foreach (var (name, field) in DatabasePart.All.Where(static part => part.Upload is not null || part.Name == "playerInfo").Select(static part => part.Name)
            .SelectMany(part => whole[part].keys.Where(_ => read.Contains(part)).Select(field => (part, field)).Prepend((part, null))))
            foreach (var oddity in (string[])["\"text\"", "-1", "{}"])
            {
                if (name == "playerInfo" && field is null) continue;
                var (told, kept) = (name == "playerInfo" ? $"\"{field}\":{oddity}" : field is null ? $"\"{name}\":{oddity}" : $"\"{name}\":{{\"{field}\":{oddity}}}", server.World.Do(() => server.World.Store.Find(name, odd.Uuid)?.Copy()));
                odd.Beat($"\"gem\":{++beats},{told}");
                server.World.Do(() =>
                {
                    var battles = server.World.Store.Find("battles", odd.Uuid);
                    battles.SetField("protectUntil", 0);
                    server.World.Store.Keep("battles", odd.Uuid, battles);
                });
                if (server.Fight(player, odd.Uuid, "normal") is null || player.Ask("ServiceRandomMatch", "\"winRate\":65")["request"]?.str != "success") troubles.Add(told);
                if (kept is not null) server.World.Do(() => server.World.Store.Keep(name, odd.Uuid, kept));
            }
        Assert.Empty(troubles.Distinct());
        Assert.True(!log.Errors.Any(), Told(log));
    }
}
