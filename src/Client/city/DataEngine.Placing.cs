namespace Quorvel.Client;

/// <summary>
/// The price of a new building that the player is still placing. Until he answers Yes or No, the price is kept in the record of the material
/// that paid for it. However the session ends, the next one finds the price there and gives it back, once.
/// </summary>
public partial class DataEngine
{
    private const string Placing = "placing";

    /// <summary>
    /// Pays for a new building. False, and nothing is paid, when there is too little material or another building still waits for its Yes or No.
    /// </summary>
    public virtual bool payPlacing(long price)
    {
        if (player["material"].HasField(Placing) || !decMaterial(price)) return false;
        player["material"].SetField(Placing, price);
        return true;
    }

    /// <summary>The building has been placed, so its price can no longer be given back.</summary>
    public virtual void endPlacing() => player["material"].RemoveField(Placing);

    public virtual void returnPlacing()
    {
        if (d.db.At("playerInfo", "material", Placing) is not { } price) return;
        endPlacing();
        earn("material", price.GetNumber());
    }
}
