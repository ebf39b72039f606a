namespace Quorvel.Client;

/// <summary>Brotherhoods that the player may join.</summary>
public class CtlBroJoinUI : GameBehaviour
{
    /// <summary>Where he has applied in this run, by their ids.</summary>
    public BSONObject appliedBrotherhoods = BSONObject.obj;

    /// <summary>The records on show.</summary>
    public XSONObject brotherhoodData;

    public virtual void manualUpdate(BSONObject found) => brotherhoodData = found?.ToXSONObject();
}
