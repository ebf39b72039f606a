namespace Quorvel.Client;

public partial class DataEngine
{
    /// <summary>Removes some of the borrowed soldiers if they take up more than their share of the places in the camps.</summary>
    public virtual void checkBroArmy()
    {
        if (d.db["units"]["broArmy"] is not { } army || army["own"] is not { } own) return;
        var share = (int)d.db["gameSettings"]["broControl"]["borrowRatio"].GetNumber() / 100f;
        var limit = Round.ToInt(player["maxPopulation"].GetNumber() * share);
        long count = own.GetNumber();
        if (count < 0)
        {
            own.SetNumber(0);
            return;
        }
        var room = getUnitPopulationByTypePhase(army["unitType"].str, army["unitPhase"].GetNumber());
        xDebug.Log($"联盟兵种 own {count} unitPopulation {room} maxPopulation {limit} testPopulation {count * room}");
        if (room <= 0 || count * room <= limit) return;
        own.SetNumber(limit / room);
        xDebug.Log((count * room > int.MaxValue ? "联盟人口 int 越界 " : "") + "修复联盟兵种超过限制 新人口 " + limit / room);
    }
}
