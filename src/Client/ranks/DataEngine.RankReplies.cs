/*
 * Keeps the server's last ranking reply for the screens, which are only flagged here and not
 * refilled.
 */
namespace Quorvel.Client;

public partial class DataEngine
{
    public BSONObject rankData;

    /// <summary>The player's place in the ranking by honor, masked by <see cref="XSONObject.Encode(long)"/>.</summary>
    public int playerHonorRank;

    /// <summary>
    /// Until this is true, playerHonorRank holds no masked value and mustn't be decoded.
    /// </summary>
    public bool playerHonorRankReceived;

    public virtual void getRankCallback(BSONObject reply)
    {
        if (allowDebug) xDebug.Log("getRankCallback " + reply["request"]?.str);
        if (!succeeded(reply)) return;
        // A failed reply never gets here, so the previous lists and place stay in use.
        rankData = reply;
        wwBrotherhoodRankArray = reply["worldDominationRank"].ToXSONObject();
        playerHonorRank = XSONObject.Encode(reply["playerHonorRank"].n);
        playerHonorRankReceived = true;
        u.ctlRankUI?.needUpdate = true;
        u.ctlArenaUI?.needUpdate = true;
        u.rtsRankUI?.needUpdate = true;
    }
}
