namespace Quorvel.Client;

public partial class DataEngine
{
    /// <summary>A new palace or VIP level may open room for more chests.</summary>
    public virtual void checkChestSlotUnlock()
    {
    }
}
