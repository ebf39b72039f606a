/*
 * Requests city records and uploads battle results. RemoteDatabaseX takes the parameters of a
 * request and hands them to a sending helper. For the same request, SocketCallbackHandler has an
 * encoder, which adds the user's credentials, and a success method, which queues the reply with
 * the name of its callback.
 */
namespace Quorvel.Client;

/// <summary>The world's cities and the battles for them.</summary>
public partial class RemoteDatabaseX
{
    public virtual void queryCitiesData(BSONObject par) => Once(par);
    public virtual void queryCitiesDataByIDs(BSONObject par) => Each(par);
    public virtual void uploadCityBattleValue(BSONObject par) => Each(par);
    /// <summary>
    /// Passes on the result of cloneRequest instead of par itself, and names the request
    /// explicitly.
    /// </summary>
    public virtual void uploadCityBattleDetails(XSONObject par) => Enqueue(nameof(uploadCityBattleDetails), cloneRequest(par));
}

public partial class SocketCallbackHandler
{
    /// <summary>
    /// Here par goes in whole, paired with the name "query"; the upload encoders give par itself to
    /// Extend.
    /// </summary>
    public virtual BSONObject queryCitiesDataEncodeRequest(BSONObject par) =>
        Request("ServiceGetCitiesData", par, Uuid, Ubid, Username, Password, ("query", par));
    public virtual void queryCitiesDataSucceeded(BSONObject reply) => Queue(reply, nameof(i.queryCitiesDataCallback));

    public virtual BSONObject queryCitiesDataByIDsEncodeRequest(BSONObject par) =>
        Request("ServiceGetCitiesDataByIDs", par, Uuid, Ubid, Username, Password, ("query", par));
    public virtual void queryCitiesDataByIDsSucceeded(BSONObject reply) => Queue(reply, nameof(i.queryCitiesDataByIDsCallback));

    public virtual BSONObject uploadCityBattleValueEncodeRequest(BSONObject par) =>
        Extend(par, "ServiceUploadCityBattleValue", Uuid, Ubid, Username, Password);
    public virtual void uploadCityBattleValueSucceeded(BSONObject reply) => Queue(reply, nameof(i.uploadCityBattleValueCallback));

    /// <summary>
    /// The service name ends in 3, unlike the method's name, so one can't be derived from the
    /// other.
    /// </summary>
    public virtual BSONObject uploadCityBattleDetailsEncodeRequest(BSONObject par) =>
        Extend(par, "ServiceUploadCityBattleDetails3", Uuid, Ubid, Username, Password);
    public virtual void uploadCityBattleDetailsSucceeded(BSONObject reply) => Queue(reply, nameof(i.uploadCityBattleDetailsCallback));
}
