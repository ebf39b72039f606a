namespace Quorvel.Client;

/// <summary>The player's soldiers away from home, at the world's cities and on battle maps: how many there are, and when the server is asked about them.</summary>
public partial class DataEngine
{
    /// <summary>
    /// While a screen shows soldiers away from home, the server is asked for news of them when the last news is this many seconds old.
    /// </summary>
    private const int OldArmies = 10;

    /// <summary>
    /// The player's soldiers at each city, according to the server's last answer. They either wait to attack the city, or guard it until it can
    /// no longer be attacked that day.
    /// </summary>
    public XSONObject ownArmies = XSONObject.obj;

    /// <summary>Whether the player has soldiers at the world's cities or on their way there.</summary>
    public bool hasArmyAtCities => ownArmies.Count > 0 || isOrdered(nameof(r.uploadCityBattleDetails));

    internal bool hasArmyAway => hasArmyAtCities || isInArena && (isMarchOrdered || arenasWithArmy.Any());

    /// <summary>The key of the text that says why no soldiers can be sent anywhere; null while some are at home.</summary>
    internal string nobodyAtHome => hasArmy() ? null : !hasBarracks ? "BattleNeedBarrack" : hasArmyAway ? "SoldiersAllAway" : "BattleNeedTroop";

    /// <summary>
    /// The key of the text that says why no soldiers can leave the camp now; null if some can. Those who fall in an attack are deducted only when the battle's
    /// time is over. Nobody leaves before that. Otherwise, the fallen would march away, too, and come home alive.
    /// </summary>
    internal string nobodyLeaves => nobodyAtHome ?? (isAttackUnderWay() || getRunningReport() is not null ? "BattleNeedWait" : null);

    /// <summary>The key of the text that says why the player can't attack anybody; null if he can. Borrowed soldiers are enough for an attack.</summary>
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
    /// Stores news of soldiers away from home. If there are fewer of them than before, the others have fallen or come home. The next heartbeat
    /// is then sent at once, because the reply to it says what has happened to them.
    /// </summary>
    private void followHome(Func<long> countAway, Action takeNews)
    {
        var before = countAway();
        takeNews();
        if (countAway() < before) sync?.hurry();
    }

    /// <summary>Asks for news of soldiers away from home when the last news is old. A screen that shows them may call this in each frame.</summary>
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
    /// Called when soldiers have left for a city, or come home from a city or a battle map. Asks for the latest news of all soldiers away
    /// from home, so that the player sees at once where they are now.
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
