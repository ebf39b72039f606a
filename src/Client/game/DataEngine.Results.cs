namespace Quorvel.Client;

/// <summary>Hands the link's results to their operations, one at a time.</summary>
public partial class DataEngine
{
    /// <summary>
    /// The work on this result is done and the next may come. Every operation that takes a result ends with this call, at once or
    /// from work it has started; for a result that was given up meanwhile it does nothing.
    /// </summary>
    public virtual void finishNonBlocking(BSONObject result)
    {
    }

    public virtual void finishNonBlocking(ResponseData response)
    {
    }
}
