namespace Quorvel.Client;

public partial class DataEngine
{
    public virtual void promoteOfficerCallback(BSONObject reply) => finishNonBlocking(reply);
    public virtual void demoteOfficerCallback(BSONObject reply) => finishNonBlocking(reply);
    public virtual void kickMemberCallback(BSONObject reply) => finishNonBlocking(reply);
    public virtual void brotherhoodActivateScrollCallback(BSONObject reply) => finishNonBlocking(reply);
    public virtual void brotherhoodSellItemCallback(BSONObject reply) => finishNonBlocking(reply);
    public virtual void brotherhoodUpgradeBuffCallback(BSONObject reply) => finishNonBlocking(reply);
    public virtual void brotherhoodAnnounceCallback(BSONObject reply) => finishNonBlocking(reply);

    public virtual void brotherhoodGetListCallback(BSONObject reply) => finishNonBlocking(reply);
    public virtual void brotherhoodSearchCallback(BSONObject reply) => finishNonBlocking(reply);
    public virtual void quitBrotherhoodCallback(BSONObject reply) => finishNonBlocking(reply);
    public virtual void donateToBrotherhoodCallback(BSONObject reply) => finishNonBlocking(reply);
    public virtual void brotherhoodTrainCallback(BSONObject reply) => finishNonBlocking(reply);
    public virtual void brotherhoodBarrackUpgradeCallback(BSONObject reply) => finishNonBlocking(reply);
    public virtual void brotherhoodRandomMatchingCallback(BSONObject reply)
    {
        finishNonBlocking(reply);
        broRematching = false;
    }

    public virtual void brotherhoodRandomMemberMatchCallback(BSONObject reply) => finishNonBlocking(reply);
}
