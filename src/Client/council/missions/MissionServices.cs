/*
 * Pairs each mission request with its encoding and with the DataEngine callback that receives the
 * successful reply.
 */
namespace Quorvel.Client;

/// <summary>The requests that upload the player's mission points and fetch the rankings.</summary>
public partial class RemoteDatabaseX
{
    public virtual void uploadMissionPoints(BSONObject par) => Each(par);
    /// <summary>
    /// Needs no arguments: the encoded request adds the player's Uuid and Password itself.
    /// </summary>
    public virtual void getMissionRanks(BSONObject par = null) => Once(par);
}

public partial class SocketCallbackHandler
{
    /// <summary>
    /// The award also travels whole under "missionPoints".
    /// </summary>
    public virtual BSONObject uploadMissionPointsEncodeRequest(BSONObject par) => Request("ServiceUploadMissionPoints", par, Uuid, Password, ("missionPoints", par));
    /// <summary>
    /// Through nameof, renaming the callback can't silently break this link.
    /// </summary>
    public virtual void uploadMissionPointsSucceeded(BSONObject reply) => Answer(reply, nameof(i.uploadMissionPointsCallback));

    public virtual BSONObject getMissionRanksEncodeRequest(BSONObject par) => Request("ServiceGetMissionRanks", par, Uuid, Password);
    public virtual void getMissionRanksSucceeded(BSONObject reply) => Queue(reply, nameof(i.getMissionRanksCallback));
}
