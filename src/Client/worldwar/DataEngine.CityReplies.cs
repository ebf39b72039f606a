namespace Quorvel.Client;

public partial class DataEngine
{
    public virtual void uploadCityBattleValueCallback(BSONObject reply) => finishNonBlocking(reply);
    public virtual void uploadCityBattleDetailsCallback(BSONObject reply) => finishNonBlocking(reply);
    public virtual void queryCitiesDataCallback(BSONObject reply) => finishNonBlocking(reply);
    public virtual void queryCitiesDataByIDsCallback(BSONObject reply) => finishNonBlocking(reply);
}
