namespace Quorvel.Client;

/// <summary>How many of the last battles against random opponents the player has won. The server chooses his next opponents accordingly.</summary>
public partial class DataEngine
{
    private const int UsualWinRate = 65, RatedBattles = 15, FewBattles = 10;

    public virtual void addRateBattleResult(int star)
    {
        var battles = player["rateBattles"];
        battles.Add(star < 1 ? "lose" : "win");
        while (battles.Count > RatedBattles) battles.RemoveElement(0);
    }

    /// <summary>The win rate in percent.</summary>
    public virtual int getWinRate()
    {
        if (!player.HasField("winRate"))
        {
            player.Set(("winRate", UsualWinRate), ("rateBattles", XSONObject.arr));
            return UsualWinRate;
        }
        var battles = player["rateBattles"];
        if (battles.Count < FewBattles)
        {
            xDebug.LogError("玩家目前的胜率统计不足，返回65");
            return UsualWinRate;
        }
        var won = battles.list.Count(battle => battle.str == "win");
        var rate = Round.ToInt((float)won / battles.Count * 100);
        player.SetField("winRate", rate);
        xDebug.LogError($"玩家的胜率为 {rate} 胜利总数 {won} 失败总数 {battles.Count - won}");
        return rate;
    }
}
