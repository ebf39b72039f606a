namespace Quorvel.Client;

public partial class DataEngine
{
    public virtual void donateCivToCouncilCallback(BSONObject reply) => finishNonBlocking(reply);
    public virtual void payRespectToCouncilCallback(BSONObject reply) => finishNonBlocking(reply);
    public virtual void councilActivatePolicyCallback(BSONObject reply) => finishNonBlocking(reply);
    public virtual void getMissionRanksCallback(BSONObject reply) => finishNonBlocking(reply);
}
