namespace Quorvel.Client;

/// <summary>
/// Tells the player what has become of his armies at the world's cities, whichever screen is open. The news comes from the new records of
/// the cities.
/// </summary>
public partial class DataEngine
{
    /// <param name="before">The city's record until now; null if the game had none yet.</param>
    private void tellFight(string ucid, XSONObject before, XSONObject now)
    {
        if (before is null) return;
        tellDefence(ucid, before, now);
        if (isUnderAttack(now) && !isUnderAttack(before))
            u.toast(getAttackText(ucid, now), "red", "alarm");
        var told = ownFights(before).LastOrDefault().Long("validTimestamp");
        // Several armies may have fought since the last record. If one of them fought several defenders, only its last fight counts.
        var fights = ownFights(now).Where(fight => fight.Long("validTimestamp") > told)
            .GroupBy(static fight => fight.Long("validTimestamp")).Select(static army => army.Last()).ToList();
        // Fights that ended alike share a message, because the banner wouldn't show the same words twice.
        foreach (var alike in fights.GroupBy(static fight => fight.Int("stars") > 0)) tellEnd(ucid, now, won: alike.Key, alike.Count());
    }

    /// <summary>Tells the player that his army found nobody left to fight: it is home again, and the cost of the march was returned.</summary>
    /// <param name="returned">What was returned. The amounts are negative: <see cref="handleSyncData"/> takes positive ones from the player.</param>
    private void tellVainMarch(string ucid, XSONObject returned)
    {
        var goods = u.getGainsText(("timeSand", -returned.Long("resource", "timeSand")), ("gem", -returned.Long("gem")));
        u.toast((lng.getText("NobodyToFight").Replace("[1]", u.getCityName(ucid)) + "\n" + goods).TrimEnd(), "normal");
    }

    /// <summary>
    /// Tells the player how his soldiers have defended a city. After several attacks he hears only of the newest, because its outcome is
    /// the one that counts.
    /// </summary>
    private void tellDefence(string ucid, XSONObject before, XSONObject now)
    {
        if (ownDefences(now).LastOrDefault() is not { } last || last.Long("validTimestamp") <= ownDefences(before).LastOrDefault().Long("validTimestamp")) return;
        var held = last.Int("stars") < 1;
        u.toast(lng.getText(held ? "CityDefended" : "CityDefenceLost").Replace("[1]", u.getCityName(ucid)).Replace("[2]", u.getTypedText(last.Text("attackerPlayerInfo", "username"))), held ? "green" : "red", held ? null : "defeat");
    }

    private void tellEnd(string ucid, XSONObject city, bool won, int armies)
    {
        var news = (armies > 1 ? armies + " × " : "") + lng.getText(won ? "CityFightWon" : "CityFightLost").Replace("[1]", u.getCityName(ucid));
        // The city goes to the best attackers only when it closes.
        var star = cityData.At(ucid).Int("st");
        if (checkCityDeployTime(ucid, star)) news += $" {lng.getText("CityCloses")} {u.getReadableCountdownText(city.Long("pu2") + getCityAttackWindowMilli(ucid, star) - d.serverTime)}";
        List<string> standing = [];
        if (getCityDeployRank(cityData.At(ucid), city) > 0) standing.Add(u.getCityDeployRank(cityData.At(ucid), city));
        // Winning a fight doesn't always win the city, so the message says how much of the garrison is left.
        if (city.At("garrison") is { } garrison) standing.Add(u.getGarrisonText(garrison));
        if (standing.Count > 0) news += "\n" + string.Join(" · ", standing);
        if (won) u.celebrate(news, "won1", "victory");
        else u.toast(news, "red", "defeat");
    }

    /// <summary>Says who is about to fight for a city of the player's.</summary>
    internal string getAttackText(string ucid, XSONObject city) =>
        lng.getText("CityAttacked").Replace("[1]", u.getCityName(ucid)).Replace("[2]", u.getTypedText(city["battling"][0].Text("data", "username")));

    /// <summary>True if the player holds the city and somebody else's army is waiting to fight for it.</summary>
    internal bool isUnderAttack(XSONObject city) => city.At("battling") is { Count: > 0 } && getCityOwnStatus(city) == 1;

    /// <summary>True if the player holds the city and somebody has attacked it since it opened for battles, or is about to.</summary>
    internal bool wasAttacked(XSONObject city) => getCityOwnStatus(city) == 1 && (city.At("battling") is { Count: > 0 } || city.At("battleScore") is { Count: > 0 });

    private IEnumerable<XSONObject> ownFights(XSONObject city) => fightsOf(city, "attackerPlayerInfo");

    private IEnumerable<XSONObject> ownDefences(XSONObject city) => fightsOf(city, "defenderPlayerInfo");

    private IEnumerable<XSONObject> fightsOf(XSONObject city, string side) =>
        city.At("battleHistory") is { Count: > 0 } fights ? fights.list.Where(fight => fight[side] is { } face && isOwn(face)) : [];

    private bool isOwn(XSONObject face) => face.Text("username") == player.Text("username");
}
