/*
 * Checks the index that finds cities by holder, by brotherhood and by nation against records
 * written straight into the store. Two cities are conquered, and the same look at the index must
 * succeed after a change that is taken back and after a restart. Then one city is lost and a
 * player leaves his brotherhood.
 */
using Quorvel.Client;
using Quorvel.Server;

namespace Quorvel.Tests;

[Collection(ClientTrees.Name)]
public sealed class CityIndexTests
{
    [Fact]
    public void The_index_knows_a_citys_holder_from_its_conquest_to_its_loss()
    {
        using var server = new TestServer();
        var (world, first, second) = (server.World, server.Guest(), server.Guest());
        first.Ask("ServiceBrotherhoodRegister", "\"brotherhoodName\":\"Oak\",\"brotherhoodIcon\":\"bro1\",\"brotherhoodDesc\":\"d\"");
        var oak = world.Do(() => world.Players.Find(first.Uuid).Brotherhood);
        var (one, two) = (GeographyTables.CapitalId("FR"), GeographyTables.CapitalId("JP"));

        // X1 and X2 aren't real nations, so the index can have them only from these records.
        Take(one, "{\"nation\":\"X2\",\"brotherhoodNation\":\"X1\"}", first, second);
        // Holders are listed in order, and the city counts for the brotherhood of the first. The
        // second player has founded none, so Oak gets only the city above.
        Take(two, "{\"nation\":\"X2\"}", second, first);
        // Take runs inside the outer Do, so the exception must also undo its write.
        Assert.Throws<InvalidOperationException>(() => world.Do(() => { Take(two, "{}"); throw new InvalidOperationException(); }));
        Look();
        server.Restart();
        world = server.World;
        Look();

        Take(two, "{}");
        Assert.Equal([one], world.Do(() => world.CityIndex.CitiesOf(second.Uuid)));
        first.Ask("ServiceBrotherhoodOperation", "\"mode\":\"quit\"");
        Assert.Empty(world.Do(() => world.CityIndex.CitiesOfBrotherhood(oak)));

        void Look() => world.Do(() =>
        {
            var index = world.CityIndex;
            Assert.Equal(new[] { one, two }.Order(StringComparer.Ordinal), index.CitiesOf(first.Uuid));
            Assert.Equal([one], index.CitiesOfBrotherhood(oak));
            Assert.Equal(("X1", "X2"), (index.NationOf(one), index.NationOf(two)));
        });

        void Take(string id, string owner, params Device[] holders) => world.Do(() => world.Store.Keep("city", id, new BSONObject(
            $"{{\"ownerList3\":[{string.Join(',', holders.Select(holder => $"\"{holder.Uuid}\""))}],\"ownerInfo3\":{owner}}}")));
    }
}
