using Quorvel.Client;

namespace Quorvel.Server;

/// <summary>The world war's cities, as lists of live records by id.</summary>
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
        var query = request.Tree("query");
        reply.AddField("citiesData", Row.Of(
            ("nearbyCitiesData", Asked(query["NearbyUCIDList"])),
            ("occupiedCitiesData3", world.Cities.HeldBy(request.Player)), ("ownArmies", world.Cities.ArmiesOf(request.Player)),
            // All of the world's cities are fought over, so every one is major.
            ("majorCitiesData", world.Cities.All()),
            ("playerRankData3", world.Ranks.Holders), ("brotherhoodRankData3", world.Ranks.Conquerors)));
    }

    private void Deploy(Request request, BSONObject reply)
    {
        request.Call(world, Front.Cities);
        world.Cities.Deploy(request.Player, request.Text("ucid"), request.Tree("units"), request.Number("deployMulti"));
    }

    private void GetCitiesByIds(Request request, BSONObject reply)
    {
        world.Cities.Advance();
        var query = request.Tree("query");
        var data = Row.Of(("requestedCitiesData", Asked(query["requestedCitiesID"])), ("occupiedCitiesData3", world.Cities.HeldBy(request.Player)), ("ownArmies", world.Cities.ArmiesOf(request.Player)));
        if (query["updateRank"] is { b: true }) data.With(("playerRankData3", world.Ranks.Holders), ("brotherhoodRankData3", world.Ranks.Conquerors));
        reply.AddField("citiesData", data);
    }

    private BSONObject Asked(BSONObject? ids) => world.Cities.Records(ids is null ? [] : ids.list.Select(id => id.Text()).Distinct());
}
