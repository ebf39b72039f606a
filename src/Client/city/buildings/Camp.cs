namespace Quorvel.Client;

/// <summary>Houses the player's soldiers. With each level, it can hold more.</summary>
public class Camp : Building
{
    protected override void onLevel(int lv, XSONObject row)
    {
        player["maxPopulation"].IncNumber(growth(lv, "maxPopulation"));
        player["rts"]?.SetField("maxPopulation", player.Long("maxPopulation"));
    }
}
