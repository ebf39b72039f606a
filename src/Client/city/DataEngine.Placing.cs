namespace Quorvel.Client;

/// <summary>
/// What a new building cost while the player places it. Until the player's Yes or No, the price lies next to the stock that paid it, in the
/// same record: however the session ends, the next one finds it there and gives it back, once.
/// </summary>
public partial class DataEngine
{
    private const string Placing = "placing";

    /// <summary>False when too little is there, or when another building still waits for its Yes or No; then nothing is taken.</summary>
    public virtual bool payPlacing(long price)
    {
        if (player["material"].HasField(Placing) || !decMaterial(price)) return false;
        player["material"].SetField(Placing, price);
        return true;
    }

    /// <summary>The building stands: its price is spent.</summary>
    public virtual void endPlacing() => player["material"].RemoveField(Placing);

    public virtual void returnPlacing()
    {
        if (d.db.At("playerInfo", "material", Placing) is not { } price) return;
        endPlacing();
        earn("material", price.GetNumber());
    }
}
