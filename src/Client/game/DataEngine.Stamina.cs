namespace Quorvel.Client;

public partial class DataEngine
{
    /// <summary>Adds stamina up to the player's limit.</summary>
    public virtual void incStamina(int count)
    {
    }
}
