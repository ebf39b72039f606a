namespace Quorvel.Client;

/// <summary>
/// Points that were won wait in the player's record until the server has counted them, and go again at the next start. Their key tells
/// the server which of them it has, and their time to which run of a mission they belong.
/// </summary>
public partial class DataEngine
{
    private const string MissionAwards = "missionAwards";

    /// <summary>The server has counted the points, or will never do so.</summary>
    public virtual void uploadMissionPointsCallback(BSONObject reply)
    {
        if (player[MissionAwards] is not { } waiting) return;
        waiting.RemoveField(reply["syncKey"].str);
        if (waiting.Count == 0) player.RemoveField(MissionAwards);
    }

    internal void sendMissionAward(BSONObject award)
    {
        var key = Guid.NewGuid().ToString();
        award.Set(("syncKey", key), ("time", d.serverTime));
        if (!player.HasField(MissionAwards)) player.SetField(MissionAwards, XSONObject.obj);
        player[MissionAwards].SetField(key, award.ToXSONObject());
        r.uploadMissionPoints(award);
    }

    private void renewMissionAwards()
    {
        for (var at = 0; at < player[MissionAwards]?.Count; at++) r.uploadMissionPoints(player[MissionAwards][at].ToBSONObject());
    }
}
