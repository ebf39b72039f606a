namespace Quorvel.Client;

/// <summary>Room for soldiers.</summary>
public class Camp : Building
{
    protected override void onLevel(int lv, XSONObject row)
    {
        player["maxPopulation"].IncNumber(growth(lv, "maxPopulation"));
        player["rts"]?.SetField("maxPopulation", player.Long("maxPopulation"));
    }
}
