namespace Quorvel.Client;

/// <summary>A city of the world that the player holds gives him things for his king, a limited number of times and with a pause in between.</summary>
public partial class DataEngine
{
    private const long LootPause = 10_000;

    public virtual int getOccupiedCityLootLeft(string ucid) => heldCities.Int(ucid, "lootLeft");

    /// <summary>Milliseconds until the city can be looted; zero or less once it can.</summary>
    public virtual long getOccupiedCityLootCountdown(string ucid) => heldCities.At(ucid) is { } city ? city.Long("countdown") - d.serverTime : 0;

    /// <summary>One of the player's cities can be looted now.</summary>
    public bool isCityLootReady() => findReadyCity() is not null;

    /// <summary>A city that can be looted now, or null. While one is open for attacks, it gives nothing.</summary>
    private string findReadyCity()
    {
        if (player.At("king", "occupiedCitiesData") is not { } held) return null;
        for (var at = 0; at < held.keys.Count; at++)
        {
            var id = held.keys[at];
            if (getOccupiedCityLootLeft(id) >= 1 && getOccupiedCityLootCountdown(id) <= 0 && cityXSON.Long(id, "pu2") >= d.serverTime) return id;
        }
        return null;
    }

    /// <summary>The caller has checked the countdown.</summary>
    public virtual void occupiedCityLoot(string ucid)
    {
        if (getOccupiedCityLootLeft(ucid) < 1) return;
        var rewards = getKingAdvantageItem("star" + cityData[ucid].Int("st"), false, false);
        heldCities[ucid]["lootLeft"].IncNumber(-1);
        heldCities[ucid].SetField("countdown", d.serverTime + LootPause);
        sync.setKingData();
        wwRewards = rewards;
        claimRewardInXSONArray(rewards, false);
        syncLocalDB();
        u.showRewards("WorldWar");
        if (isCityLootReady()) u.ctlRewardUI?.OfferNext(lootNextCity);
    }

    /// <summary>Whoever holds many cities opens their chests one after another. Each city has its own pause.</summary>
    private void lootNextCity()
    {
        if (findReadyCity() is { } ucid) occupiedCityLoot(ucid);
    }

    private XSONObject heldCities
    {
        get
        {
            if (!player["king"].HasField("occupiedCitiesData")) player["king"].SetField("occupiedCitiesData", XSONObject.obj);
            return player["king"]["occupiedCitiesData"];
        }
    }
}
