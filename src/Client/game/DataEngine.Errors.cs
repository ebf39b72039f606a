namespace Quorvel.Client;

public partial class DataEngine
{
    /// <summary>Tells the player why the server refused.</summary>
    public virtual void showErrorInfo(BSONObject result)
    {
    }
}
