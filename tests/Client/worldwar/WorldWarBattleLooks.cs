/*
 * Lists the states in which the screens for visiting a city, choosing soldiers and adding
 * illusions are looked at, and hands them to the base class Looks. Each entry names a screen and a
 * state, prepares the game, and may add a second action that works on the screen itself. The
 * preparation makes a city with Quiet or Fought, changes it as needed, and passes it to Visit or
 * Send. Both store it as Vienna through Enter and give the screen its id.
 */
using Quorvel.Client;
using Quorvel.Server;

namespace Quorvel.Tests;

/// <summary>The fight for a city of the world, and the choice of soldiers for it.</summary>
public class WorldWarBattleLooks() : Looks(
[
    new("wwPreDeployUI", "open", game => Visit(game, Fought(game))),
    new("wwPreDeployUI", "holder", game =>
    {
        /// <summary>
        /// Having the player's uuid in ownerList3 makes the player a holder of the city, so the
        /// same fight is seen from the defenders' side.
        /// </summary>
        var city = Fought(game);
        city["ownerList3"].Add(game.d.uuid);
        game.d.db["playerInfo"]["timeSand"].SetField("curPoints", 3);
        Visit(game, city);
    }),
    new("wwPreDeployUI", "fallen", game =>
    {
        var city = Fought(game);
        city.Set(("garrison", XSONObject.obj), ("beaten", 1));
        Visit(game, city);
    }),
    new("wwPreDeployUI", "no attackers", game =>
    {
        var city = Quiet(game);
        city["ownerList3"].Add(game.d.uuid);
        Visit(game, city);
    }),
    new("wwPreDeployUI", "first attacker", game =>
    {
        var city = Quiet(game);
        city["ownerList3"].Add(game.d.uuid);
        city["battling"].Add(XSONObject.obj.With(("data", Face(3)), ("units", Army(5))));
        Visit(game, city);
    }),
    new("wwPreDeployUI", "guards", game =>
    {
        var city = Fought(game);
        city["ownerList3"].Add(game.d.uuid);
        // Enter is called here for the id, which is the key of the player's army. Visit enters the
        // same city again under the same id, which changes nothing.
        game.ownArmies = XSONObject.obj.With((Enter(game, city), Army(19)));
        // With no soldiers left at home, the army in the city is all that the player has.
        foreach (var type in Names.Units) game.d.db["units"][type].SetField("own", 0);
        Visit(game, city);
    }),
    new("wwPreDeployUI", "attackers", game =>
    {
        var city = Quiet(game);
        // The army is entered just as for the guards. Only the holder differs, and that puts it on
        // the attackers' side.
        city["ownerList3"].Add("somebody");
        game.ownArmies = XSONObject.obj.With((Enter(game, city), Army(19)));
        Visit(game, city);
    }),
    new("wwPreDeployUI", "closed", game =>
    {
        var city = Quiet(game);
        // Replaces the opening time from Quiet with one that is 5 hours and 21 minutes ahead.
        city.SetField("pu2", game.d.serverTime + 5 * Hour + 1_260_000);
        Visit(game, city);
    }),
    new("wwPreDeployUI", "battles", game => Visit(game, Fought(game)), game => game.On<CtlWWBattlePreUI>("wwPreDeployUI").showBattleHistory()),
    new("wwPreDeployUI", "no battles", game => Visit(game, Quiet(game)), game => game.On<CtlWWBattlePreUI>("wwPreDeployUI").showBattleHistory()),
    new("wwDeployUI", "attack", game => Send(game, Quiet(game)), Choose),
    new("wwDeployUI", "held by others", game =>
    {
        var city = Quiet(game);
        city["ownerList3"].Add("somebody");
        Send(game, city);
    }, Choose),
    new("wwDeployUI", "army still fighting", game =>
    {
        game.RunBattle(0.5f, 2);
        Send(game, Quiet(game));
    }, Choose),
    new("wwDeployUI", "too little time sand", game =>
    {
        game.d.db["playerInfo"]["timeSand"].SetField("curPoints", 3);
        var city = Quiet(game);
        city["ownerList3"].Add(game.d.uuid);
        Send(game, city);
    }),
    new("illusionUI", "three", game =>
    {
        game.d.db["playerInfo"].SetField("gem", 40);
        game.d.db["units"]["lightInfantry"].Set(("atk", 40), ("health", 90));
        Send(game, Quiet(game));
    }, game =>
    {
        // The soldiers are chosen before deploy is called, so that there is an army to send. Only
        // then is the slider for the illusions moved.
        Choose(game);
        game.On<CtlWWDeployUI>("wwDeployUI").deploy();
        game.On<CtlWWDeployUI>("wwDeployUI").illusionSlider.Value = 0.5f;
    }),
])
{
    private const long Hour = 3_600_000;

    // Long and short names in Latin, Japanese, Cyrillic and Arabic script show whether the screens
    // have room for them and can draw them. Face uses one index for both arrays, so they must stay
    // equally long.
    private static readonly string[] fighters = ["Old Baron", "Maximilian von Rotenburg", "夜の見張り団は南の勇敢なふくろうたち", "Iron Duchess", "Анастасия", "ليلى", "Silent Fox"];
    private static readonly string[] nations = ["AT", "DE", "JP", "UK", "RU", "SA", "IT"];

    /// <summary>A city that can be attacked, but where nobody has fought yet.</summary>
    private static XSONObject Quiet(DataEngine game)
    {
        // Comes first, so the war is loaded before the scenes change the city or open a screen.
        game.LoadWar();
        var city = new XSONObject("""{"lv":3,"occupyTime3":0,"ownerList3":[],"ownerInfo3":{},"battleScore":{},"battling":[],"battleHistory":[]}""");
        // The city opened 19 minutes ago.
        city.SetField("pu2", game.d.serverTime - 1_140_000);
        return city;
    }

    private static XSONObject Fought(DataEngine game)
    {
        var (city, now) = (Quiet(game), game.d.serverTime);
        // The scores fall from 4,812,300 to 1,146,258. The player's 2,400,118 lies between the
        // fourth and the fifth, so the player ranks fifth of eight.
        for (var at = 0; at < fighters.Length; at++) city["battleScore"].AddField("f" + at, XSONObject.obj.With(("score", 4_812_300 - at * 611_007), ("data", Face(at))));
        // Set replaces the name, nation and palace level of Face(0), but its brotherhood stays.
        city["battleScore"].AddField(game.d.uuid, XSONObject.obj.With(("score", 2_400_118), ("data", Face(0).Set(("username", game.u.getPlayerName()), ("nation", "FR"), ("palaceLv", 5)))));
        for (var at = 0; at < 2; at++) city["battling"].Add(XSONObject.obj.With(("data", Face(at + 1)), ("units", Army(4 + 9 * at))));
        // Oldest first, from 2,000,000 to 400,000 milliseconds ago, with stars alternating between
        // 0 and 1. The last defender is Face(6), the highest index there is, so a sixth battle
        // would need more fighters.
        for (var at = 0; at < 5; at++)
            city["battleHistory"].Add(XSONObject.obj.With(
                ("stars", at % 2), ("validTimestamp", now - (5 - at) * 400_000), ("attackerPlayerInfo", Face(at)), ("attackerUnits", Army(3 * at + 2)),
                ("defenderPlayerInfo", Face(at + 2)), ("defenderUnits", Army(18 - 3 * at))));
        return city;
    }

    private static XSONObject Face(int at)
    {
        var face = XSONObject.obj.With(("nation", nations[at]), ("username", fighters[at]), ("palaceLv", 3 + at));
        // Fighters 2 and 5 have no brotherhood, so the screens are also seen without one. The
        // others alternate between a short and a long name.
        if (at % 3 != 2) face.AddField("brotherhood", XSONObject.obj.With(("brotherhoodIcon", "bro" + (at + 2)), ("brotherhoodName", at % 2 == 0 ? "Vienna Guard" : "Knights of the Eastern Gate")));
        return face;
    }

    private static XSONObject Army(int barrackLevel)
    {
        var units = Troops.Make(barrackLevel, 240 * barrackLevel).ToXSONObject();
        // Integer division: level 4 gives 1 star, level 5 gives 2, and level 19, the highest used
        // here, gives 4.
        foreach (var type in Names.Units) units[type].SetField("star", 1 + barrackLevel / 5);
        return units;
    }

    private static string Enter(DataEngine game, XSONObject city)
    {
        // First throws if no city is called Vienna. The id is the same each time, so a city
        // entered later replaces the earlier one.
        var vienna = game.cityData.keys.First(id => game.cityData[id].Text("na") == "Vienna");
        game.cityXSON.SetField(vienna, city);
        return vienna;
    }

    private static void Visit(DataEngine game, XSONObject city) => game.On<CtlWWBattlePreUI>("wwPreDeployUI").ucid = Enter(game, city);

    private static void Send(DataEngine game, XSONObject city)
    {
        // Visit must come first, because it sets the ucid that is copied below. initVars comes
        // last, when the screen knows its city.
        Visit(game, city);
        var screen = game.On<CtlWWDeployUI>("wwDeployUI");
        screen.ucid = game.On<CtlWWBattlePreUI>("wwPreDeployUI").ucid;
        screen.initVars();
    }

    private static void Choose(DataEngine game)
    {
        // Takes half of the first kind of soldiers and all of the second. It needs at least two
        // rows, so it runs after Send has set up the screen.
        var rows = game.On<CtlWWDeployUI>("wwDeployUI").unitRows;
        (rows[0].slider.Value, rows[1].slider.Value) = (0.5f, 1);
    }
}
