namespace Quorvel.Client;

/// <summary>Room for material.</summary>
public class Warehouse : Building
{
    protected override void onLevel(int lv, XSONObject row) => player["material"]["maxPoints"].IncNumber(growth(lv, "maxMaterial"));
}
