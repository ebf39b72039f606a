namespace Quorvel.Client;

/// <summary>Room for money.</summary>
public class Treasury : Building
{
    protected override void onLevel(int lv, XSONObject row) => player["money"]["maxPoints"].IncNumber(growth(lv, "maxMoney"));
}
