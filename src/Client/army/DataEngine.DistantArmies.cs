namespace Quorvel.Client;

/// <summary>The player's soldiers away from home, at the world's cities and on battle maps: how many there are, and when the server is asked about them.</summary>
public partial class DataEngine
{
    /// <summary>Seconds after which news of the soldiers away from home is old while the player looks at them: they march, fight and fall.</summary>
    private const int OldArmies = 10;

    /// <summary>At each city, according to the last answer: the soldiers who guard it until it closes, and those who wait to attack it.</summary>
    public XSONObject ownArmies = XSONObject.obj;

    /// <summary>Whether some of them are there or on their way.</summary>
    public bool hasArmyAtCities => ownArmies.Count > 0 || isOrdered(nameof(r.uploadCityBattleDetails));

    internal bool hasArmyAway => hasArmyAtCities || isInArena;

    /// <summary>The text that says why no soldiers can be sent anywhere; null while some are at home.</summary>
    internal string nobodyAtHome => hasArmy() ? null : hasArmyAway ? "SoldiersAllAway" : "BattleNeedTroop";

    /// <summary>The same for an attack, which lent soldiers can fight on their own.</summary>
    internal string nobodyToFight => d.db.Int("units", "broArmy", "own") > 0 ? null : nobodyAtHome;

    public long countSoldiersAway() => countSoldiersAtCities() + countSoldiersOnMaps();

    public long countSoldiersAtCities()
    {
        var (armies, count) = (ownArmies, 0L);
        for (var at = 0; at < armies.Count; at++) count += countSoldiers(armies[at]);
        return count;
    }

    private long countSoldiersOnMaps() => arenasWithArmy.Sum(static arena => countSoldiers(arena["army"]));

    /// <summary>
    /// Takes news of soldiers away from home. Those who are no longer there have fallen or come home with the next heartbeat, which is sent at once.
    /// </summary>
    private void followHome(Func<long> countAway, Action takeNews)
    {
        var before = countAway();
        takeNews();
        if (countAway() < before) sync?.hurry();
    }

    /// <summary>Asks for news of them once the last is old. A screen that shows them may call this in each frame.</summary>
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

    /// <summary>
    /// Soldiers have left for a city, or come home from a city or a battle map: wherever the player looks for them, he finds them as they are now.
    /// </summary>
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
