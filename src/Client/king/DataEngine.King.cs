namespace Quorvel.Client;

public partial class DataEngine
{
    /// <summary>A new palace or VIP level may open room for more policies and equipment.</summary>
    public virtual void checkKingSlotUnlock()
    {
    }

    /// <summary>The same for chests.</summary>
    public virtual void checkChestSlotUnlock()
    {
    }
}
