namespace Quorvel.Client;

/// <summary>Requests that send points for the missions, and get the standings.</summary>
public partial class RemoteDatabaseX
{
    public virtual void uploadMissionPoints(BSONObject par) => Each(par);
    public virtual void getMissionRanks(BSONObject par = null) => Once(par);
}

public partial class SocketCallbackHandler
{
    public virtual BSONObject uploadMissionPointsEncodeRequest(BSONObject par) => Request("ServiceUploadMissionPoints", par, Uuid, Password, ("missionPoints", par));
    public virtual void uploadMissionPointsSucceeded(BSONObject reply) => Answer(reply, nameof(i.uploadMissionPointsCallback));

    public virtual BSONObject getMissionRanksEncodeRequest(BSONObject par) => Request("ServiceGetMissionRanks", par, Uuid, Password);
    public virtual void getMissionRanksSucceeded(BSONObject reply) => Queue(reply, nameof(i.getMissionRanksCallback));
}
