namespace Quorvel.Client;

/// <summary>Stores the player's money. Each level adds room for more.</summary>
public class Treasury : Building
{
    protected override void onLevel(int lv, XSONObject row) => player["money"]["maxPoints"].IncNumber(growth(lv, "maxMoney"));
}
