namespace Quorvel.Client;

/// <summary>
/// Announces the battles for the player's own capital and for other great capitals. This happens only once a session, as soon as the records of
/// these cities have arrived. A banner appears only for a capital that is just opening for attacks.
/// </summary>
public partial class DataEngine
{
    private const string Beijing = "a5b8f6b4-9274-4c7e-b816-35b776e160ee", Tokyo = "ea708771-1956-47f8-898d-340f4a7eec35", Taipei = "94a32db2-76b9-4e32-92f7-0c164cce6864",
        Washington = "311a2b66-b419-4a34-9184-6f676e158657", Moscow = "52abcab2-0336-4621-95fc-de57144c3fbe", London = "37162860-cb02-4f7f-94c1-cca0f169dcd1",
        Paris = "9bc896f1-bbb2-4155-bcca-ebaa4d0cb6f1";

    /// <summary>A banner appears at most this many milliseconds before or after a city opens.</summary>
    private const long Opening = Minute;

    public virtual void addCapitalNotification()
    {
        if (bcm.capitalAdded) return;
        var neighbour = getPlayerNation() switch { "CN" => Beijing, "JP" => Tokyo, "TW" => Taipei, _ => null };
        var own = neighbour ?? countryCapitalMap[getPlayerNation()].str;
        string[] others = [.. new[] { Beijing, Tokyo, Taipei }.Where(city => city != neighbour)];
        others = neighbour is null ? [.. d.db["gameSettings"]["worldWarSettings"]["specialCityList"].keys.Where(city => city != own)]
            : [Washington, Moscow, London, others[0], Paris, others[1]];
        // If the records of some of these cities haven't arrived yet, this tries again after the server's next answer.
        if (!cityXSON.HasField(own) || !Array.TrueForAll(others, cityXSON.HasField)) return;

        var defence = notice("CityDefendNotification", u.getGreenText(u.getCityName(own)));
        if (neighbour is null) announce(own, toAll(defence), defence);
        else announce(own, defence, toAll(defence));
        foreach (var city in others)
        {
            var attack = notice("CityInvadeNotification", u.getRedText(u.getCityName(city)));
            announce(city, attack, toAll(attack));
        }
        bcm.endCapticalWarNotice();

        string notice(string key, string city) => lng.getText(key).Replace("[1]", city);
        string toAll(string text) => lng.getText("GlobalBroadcast") + text;
    }

    private void announce(string city, string notice, string banner)
    {
        long opens = cityXSON[city]["pu2"].GetNumber();
        bcm.addCapitalWarNotice(notice, opens);
        if (Math.Abs(d.serverTime - opens) <= Opening) bcm.toast(banner, city + "Start", 2);
    }
}
