namespace Quorvel.Client;

/// <summary>The player's soldiers away from home, at the world's cities and on battle maps: how many there are, and when the server is asked about them.</summary>
public partial class DataEngine
{
    /// <summary>Seconds after which a player who looks at his soldiers is told anew of those away from home: they march, fight and fall.</summary>
    private const int OldArmies = 10;

    /// <summary>The player's own at the world's cities and on battle maps.</summary>
    public long countSoldiersAway() => countSoldiersAtCities() + countSoldiersOnMaps();

    private long countSoldiersOnMaps() => arenasWithArmy.Sum(static arena => countSoldiers(arena["army"]));

    /// <summary>News of soldiers away from home. Those who aren't there any more have fallen, or come home with the next heartbeat: it follows at once.</summary>
    private void followHome(Func<long> countAway, Action takeNews)
    {
        var before = countAway();
        takeNews();
        if (countAway() < before) sync?.hurry();
    }

    /// <summary>Whoever shows them may call this in each frame.</summary>
    public void renewDistantArmies()
    {
        if (isInArena) renewArenas(OldArmies * Second);
        if (ownArmies.Count > 0 && turtleTick >= OldArmies) renewCities();
    }

    /// <param name="army">Records of soldiers by type.</param>
    private static long countSoldiers(XSONObject army)
    {
        var count = 0L;
        for (var type = 0; type < army.Count; type++) count += army[type].Long("own");
        return count;
    }

    /// <summary>Soldiers have left for a city, or come home from there or a battle map: wherever the player looks for them, he finds them as they are now.</summary>
    private void hurryArmies()
    {
        renewCities();
        arenasAsked = 0;
    }

    internal void renewCities()
    {
        u.ctlWorldWarUI?.nextUpdateTime = d.serverTime;
        turtleTick = turtleTickMax;
    }
}
