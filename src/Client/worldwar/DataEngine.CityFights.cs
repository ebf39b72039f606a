namespace Quorvel.Client;

/// <summary>What became of the player's armies at the world's cities: the cities' new records tell it, and he hears it wherever he is.</summary>
public partial class DataEngine
{
    /// <param name="before">The city's record until now; null for the first one.</param>
    private void tellFight(string ucid, XSONObject before, XSONObject now)
    {
        if (before is null) return;
        if (lastFight(now) is { } fight && fight.Long("validTimestamp") > lastFight(before).Long("validTimestamp"))
        {
            var won = fight.Int("stars") > 0;
            var news = lng.getText(won ? "CityFightWon" : "CityFightLost").Replace("[1]", u.getCityName(ucid));
            if (getCityDeployRank(cityData.At(ucid), now) > 0) news += "\n" + u.getCityDeployRank(cityData.At(ucid), now);
            if (won) u.celebrate(news, "won1", "victory");
            else u.toast(news, "red");
        }
        else if (hasOwnArmy(before) && !hasOwnArmy(now)) u.toast(lng.getText("NobodyToFight").Replace("[1]", u.getCityName(ucid)), "normal");
    }

    /// <summary>An army of the player's waits there for its fight.</summary>
    internal bool hasOwnArmy(XSONObject city) => city.At("battling") is { Count: > 0 } armies && armies.list.Any(army => isOwn(army["data"]));

    private XSONObject lastFight(XSONObject city) => city.At("battleHistory") is { Count: > 0 } fights ? fights.list.LastOrDefault(fight => isOwn(fight["attackerPlayerInfo"])) : null;

    private bool isOwn(XSONObject face) => face.Text("username") == player.Text("username");
}
