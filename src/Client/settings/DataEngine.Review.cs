namespace Quorvel.Client;

public partial class DataEngine
{
    /// <summary>How a review may be asked for now; 0 for not at all.</summary>
    public virtual int isReviewAllowed() => 0;
}
