namespace Quorvel.Client;

/// <summary>Houses the player's soldiers. Each level adds room for more.</summary>
public class Camp : Building
{
    protected override void onLevel(int lv, XSONObject row)
    {
        player["maxPopulation"].IncNumber(growth(lv, "maxPopulation"));
        player["rts"]?.SetField("maxPopulation", player.Long("maxPopulation"));
    }
}
