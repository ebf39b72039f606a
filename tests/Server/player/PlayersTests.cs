/*
 * Checks ranking and opponent search on a running test server, with one guest whose record the
 * tests change before they query again. Reads and changes of players run inside World.Do, mostly
 * through the helpers Do and Change. xUnit creates a new instance for each test, so no test sees
 * another's server or guest.
 */
using Quorvel.Client;
using Quorvel.Server;

namespace Quorvel.Tests;

/// <summary>A player's rank and the search for opponents always reflect the players' current records.</summary>
public sealed class PlayersTests : IDisposable
{
    private const long High = 1_000_000;

    private readonly TestServer server = new();
    private readonly Device device;

    public PlayersTests() => device = server.Guest();

    /// <summary>
    /// Looked up anew at each use, so no test keeps a record from before a restart or a failed
    /// change.
    /// </summary>
    private Player Guest => server.World.Players.Find(device.Uuid);

    public void Dispose() => server.Dispose();

    [Fact]
    public void The_player_with_the_most_honor_takes_first_place_at_once_and_keeps_it_after_a_restart()
    {
        Do(() =>
        {
            Assert.True(server.World.Players.PlaceOf(Guest) > 300);
            Guest.Honor = High;
            Assert.Equal(1, server.World.Players.PlaceOf(Guest));
        });
        server.Restart();
        Do(() => Assert.Equal(device.Uuid, server.World.Players.Best(3).First().Id));
    }

    [Fact]
    public void A_change_that_fails_changes_nobodys_rank()
    {
        Assert.Throws<InvalidOperationException>(() => Do(() =>
        {
            Guest.Honor = High;
            // Proves that the rank had changed before the exception. If this failed, its own
            // exception type would make Assert.Throws fail too.
            Assert.Equal(1, server.World.Players.PlaceOf(Guest));
            throw new InvalidOperationException();
        }));
        Do(() => Assert.NotEqual(1, server.World.Players.PlaceOf(Guest)));
    }

    [Fact]
    public void A_player_with_a_shield_or_without_barracks_isnt_offered_as_an_opponent()
    {
        var other = server.Guest();
        Do(() => Guest.Honor = High);
        Assert.False(IsOffered());
        Change("buildings", "barrackLv", 1);
        Assert.True(IsOffered());
        Change("battles", "protectUntil", server.World.Now + 60_000);
        Assert.False(IsOffered());
        Change("battles", "protectUntil", server.World.Now - 1);
        Assert.True(IsOffered());

        // Checking the first result is enough: the search is for exactly the guest's honor, so he
        // leads whenever he is offered.
        bool IsOffered() => server.World.Do(() => server.World.Players.Near(server.World.Players.Find(other.Uuid), High).First().Id == device.Uuid);
    }

    [Fact]
    public void The_most_similar_opponents_come_first_and_nobody_is_missing_or_listed_twice()
    {
        Do(() =>
        {
            var near = server.World.Players.Near(Guest, 700).ToList();
            // One palace level weighs as much as 100 honor: 900 honor and two levels apart give
            // 200 + 200 = 400.
            var distances = near.Select(player => Math.Abs(player.Honor - 700) + 100 * Math.Abs(player.PalaceLevel - Guest.PalaceLevel)).ToList();
            Assert.Equal(distances.Order(), distances);
            // Comparing sorted ids exposes gaps and duplicates, and shows that the guest doesn't
            // find himself.
            Assert.Equal(server.World.Players.Computers().Order(), near.Select(player => player.Id).Order());
        });
    }

    private void Change(string section, string field, long value) => Do(() =>
    {
        Guest[section].SetField(field, value);
        Guest.Keep(section);
    });

    private void Do(Action work) => server.World.Do(work);
}
