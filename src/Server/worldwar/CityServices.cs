using Quorvel.Client;

namespace Quorvel.Server;

/// <summary>Answers requests for the records of the world war's cities, and takes the orders that send armies there.</summary>
internal sealed class CityServices(World world)
{
    public void Enter(Services services)
    {
        services.ForPlayers("ServiceGetCitiesData", GetCities);
        services.ForPlayers("ServiceGetCitiesDataByIDs", GetCitiesByIds);
        services.ForPlayers("ServiceUploadCityBattleDetails3", Deploy);
        services.ForPlayers("ServiceUploadCityBattleValue", (_, _) => { });
    }

    private void GetCities(Request request, BSONObject reply)
    {
        world.Cities.Advance();
        // "majorCitiesData" must contain every city, because a device's lists end at the first city without a record.
        Tell(request, reply, Row.Of(("nearbyCitiesData", Asked(request.Tree("query")["NearbyUCIDList"])), ("majorCitiesData", world.Cities.All())), withRanks: true);
    }

    private void GetCitiesByIds(Request request, BSONObject reply)
    {
        world.Cities.Advance();
        var query = request.Tree("query");
        Tell(request, reply, Row.Of(("requestedCitiesData", Asked(query["requestedCitiesID"]))), withRanks: query.Flag("updateRank"));
    }

    /// <summary>Adds the given cities to the reply, together with the cities that the player holds and his armies at all cities.</summary>
    private void Tell(Request request, BSONObject reply, BSONObject cities, bool withRanks)
    {
        cities.With(("occupiedCitiesData3", world.Cities.HeldBy(request.Player)), ("ownArmies", world.Cities.ArmiesOf(request.Player)));
        if (withRanks) cities.With(("playerRankData3", world.Ranks.Holders), ("brotherhoodRankData3", world.Ranks.Conquerors));
        reply.AddField("citiesData", cities);
    }

    private void Deploy(Request request, BSONObject reply)
    {
        request.Call(world, Front.Cities);
        if (!request.Player.HasTimeToMarch()) throw Refusal.To(request.Player, "more marches than he could order");
        world.Cities.Deploy(request.Player, request.Text("ucid"), request.Tree("units"), request.Number("deployMulti"), request.Order is null ? null : request.OrderedAt(world));
    }

    private BSONObject Asked(BSONObject? ids) => world.Cities.Records(ids is null ? [] : ids.list.Select(id => id.Text()).Distinct());
}
