/*
 * Passes the server's standings to the mission screen. After a failed reply, or without a screen,
 * the earlier standings stay.
 */
namespace Quorvel.Client;

public partial class DataEngine
{
    public virtual void getMissionRanksCallback(BSONObject reply)
    {
        if (allowDebug) xDebug.Log("getMissionRanksCallback " + (succeeded(reply) ? "收到排行数据" : "失败"));
        if (!succeeded(reply) || u.ctlMissionUI is not { } screen) return;
        // Must precede the fill, which reads it. A missing ranking becomes an empty object, not
        // null, since Fill reads its Count.
        screen.rankPlayerArray = reply["missionPlayerRank"] ?? BSONObject.obj;
        screen.fillRankPlayerList();
        screen.rankBrotherhoodArray = reply["missionBrotherhoodRank"] ?? BSONObject.obj;
        screen.fillRankBrotherhoodList();
        screen.rankNationArray = reply["missionNationRank"] ?? BSONObject.obj;
        screen.fillRankNationList();
    }
}
