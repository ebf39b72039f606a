namespace Quorvel.Client;

/// <summary>Raises the amount of material that the player can store.</summary>
public class Warehouse : Building
{
    protected override void onLevel(int lv, XSONObject row) => player["material"]["maxPoints"].IncNumber(growth(lv, "maxMaterial"));
}
