namespace Quorvel.Client;

/// <summary>
/// The price of a new building that the player is still placing. The record of his material keeps this price until he presses Yes or No. If the
/// session ends before that, the next session gives the price back, once.
/// </summary>
public partial class DataEngine
{
    private const string Placing = "placing";

    /// <summary>
    /// Pays for a new building. Returns false, and takes nothing, if there is too little material or another building still waits for its Yes or No.
    /// </summary>
    public virtual bool payPlacing(long price)
    {
        if (player["material"].HasField(Placing) || !decMaterial(price)) return false;
        player["material"].SetField(Placing, price);
        return true;
    }

    /// <summary>Forgets the price, so that it can no longer be given back.</summary>
    public virtual void endPlacing() => player["material"].RemoveField(Placing);

    public virtual void returnPlacing()
    {
        if (d.db.At("playerInfo", "material", Placing) is not { } price) return;
        endPlacing();
        earn("material", price.GetNumber());
    }
}
