namespace Quorvel.Client;

/// <summary>The player can loot each of the world's cities that he holds, a limited number of times and with a pause in between.</summary>
public partial class DataEngine
{
    private const long LootPause = 10_000;

    public virtual int getOccupiedCityLootLeft(string ucid) => heldCities.Int(ucid, "lootLeft");

    /// <summary>Milliseconds until the pause after the city's last looting ends; zero or less if it is over.</summary>
    public virtual long getOccupiedCityLootCountdown(string ucid) => heldCities.At(ucid) is { } city ? city.Long("countdown") - d.serverTime : 0;

    public bool isCityLootReady() => findReadyCity() is not null;

    /// <summary>A city that can be looted now, or null. A city that is open for attacks can't be looted.</summary>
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

    /// <summary>Loots a city. The caller must have checked the countdown.</summary>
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

    /// <summary>Loots the next city that is ready, so that a player with many cities can open their chests one after another.</summary>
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
