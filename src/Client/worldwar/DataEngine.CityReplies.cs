namespace Quorvel.Client;

public partial class DataEngine
{
    public virtual void uploadCityBattleValueCallback(BSONObject reply) { }
    public virtual void uploadCityBattleDetailsCallback(BSONObject reply) { }
    public virtual void queryCitiesDataCallback(BSONObject reply) { }
    public virtual void queryCitiesDataByIDsCallback(BSONObject reply) { }
}
