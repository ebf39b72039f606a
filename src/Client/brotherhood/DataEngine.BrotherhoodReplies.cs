namespace Quorvel.Client;

public partial class DataEngine
{
    public virtual void promoteOfficerCallback(BSONObject reply) { }
    public virtual void demoteOfficerCallback(BSONObject reply) { }
    public virtual void kickMemberCallback(BSONObject reply) { }
    public virtual void brotherhoodActivateScrollCallback(BSONObject reply) { }
    public virtual void brotherhoodSellItemCallback(BSONObject reply) { }
    public virtual void brotherhoodUpgradeBuffCallback(BSONObject reply) { }
    public virtual void brotherhoodAnnounceCallback(BSONObject reply) { }

    public virtual void brotherhoodGetListCallback(BSONObject reply) { }
    public virtual void brotherhoodSearchCallback(BSONObject reply) { }
    public virtual void quitBrotherhoodCallback(BSONObject reply) { }
    public virtual void donateToBrotherhoodCallback(BSONObject reply) { }
    public virtual void brotherhoodTrainCallback(BSONObject reply) { }
    public virtual void brotherhoodBarrackUpgradeCallback(BSONObject reply) { }
    public virtual void brotherhoodRandomMatchingCallback(BSONObject reply) => broRematching = false;
    public virtual void brotherhoodRandomMemberMatchCallback(BSONObject reply) { }
}
