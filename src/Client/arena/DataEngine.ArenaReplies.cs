/*
 * Takes the server's replies about arena opponents. A search that fails goes to missOpponents,
 * which gives back its price, while a failed battle report leaves the present offer as it is.
 */
namespace Quorvel.Client;

public partial class DataEngine
{
    /// <summary>The opponents that the arena offers the player, and his own rank in the arena.</summary>
    public XSONObject arenaMatchData;

    public virtual void getArenaMatchCallback(BSONObject reply)
    {
        if (succeeded(reply)) takeArenaOpponents(reply);
        else u.ctlArenaMatchUI?.missOpponents();
        if (allowDebug) xDebug.Log("getArenaMatchCallback " + reply["request"]?.str);
    }

    public virtual void updateArenaBattleResultCallback(BSONObject reply)
    {
        if (succeeded(reply)) takeArenaOpponents(reply);
        if (allowDebug) xDebug.Log("updateArenaBattleResultCallback " + reply["request"]?.str);
    }

    internal void takeArenaOpponents(BSONObject reply)
    {
        arenaMatchData = reply["oppPlayers"].ToXSONObject();
        // Only a signal: the screen refills its rows in its next OnFrame, from the offer stored
        // above.
        u.ctlArenaMatchUI?.dataReceieved = true;
    }
}
