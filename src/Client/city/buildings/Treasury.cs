namespace Quorvel.Client;

/// <summary>Stores the player's money. With each level, it can hold more.</summary>
public class Treasury : Building
{
    protected override void onLevel(int lv, XSONObject row) => player["money"]["maxPoints"].IncNumber(growth(lv, "maxMoney"));
}
