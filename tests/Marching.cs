using Quorvel.Client;

namespace Quorvel.Tests;

/// <summary>Sends soldiers to cities of the world, through the screen that players use.</summary>
public static class Marching
{
    private const long LongClosed = 3 * 3_600_000L;

    /// <summary>Sends the wanted number of soldiers of each type to a city, with or without illusions. Returns false if nobody could leave.</summary>
    public static bool March(this DataEngine game, string ucid, Func<string, long> wanted, bool illusions = false)
    {
        var screen = game.u.wwDeployUI.Get<CtlWWDeployUI>();
        screen.ucid = ucid;
        screen.initVars();
        foreach (var row in screen.unitRows)
            if (game.d.db.Long("units", row.unitType, "own") is > 0 and var own) row.slider.Value = (float)wanted(row.unitType) / own;
        var before = game.d.db["playerInfo"]["orders"].Count;
        screen.deploy();
        if (!screen.illusionUI.Active) return game.d.db["playerInfo"]["orders"].Count > before;
        if (illusions) screen.illusionDo();
        else screen.illusionSkip();
        return game.d.db["playerInfo"]["orders"].Count > before;
    }

    /// <summary>
    /// Sends soldiers of one type to a closed city, after making this device believe that it is open. The server sends them home, and the player gets back what the
    /// march cost.
    /// </summary>
    public static bool MarchInVain(this DataEngine game, string type, int count)
    {
        if (game.cityXSON.keys.Where(id => game.cityXSON[id].Long("pu2") > game.d.serverTime + LongClosed && game.getCityDeployTS(id) >= 0).MinBy(game.getCityDeployTS) is not { } closed) return false;
        var opens = game.cityXSON[closed].Long("pu2");
        game.cityXSON[closed].SetField("pu2", game.d.serverTime - 1000);
        var left = game.March(closed, name => name == type ? count : 0, illusions: true);
        game.cityXSON[closed].SetField("pu2", opens);
        return left;
    }
}
