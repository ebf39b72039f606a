/*
 * Checks who gets sand back after a search and when. A search takes its price as it starts; a
 * refusal returns it once, and so does a result that brings the same arena opponents. Refusals are
 * passed straight to the game's callbacks, so these tests don't depend on what the server would
 * answer.
 */
using Quorvel.Client;

namespace Quorvel.Tests;

/// <summary>If the server refuses a search, the player is told and pays nothing, and the wait overlay disappears.</summary>
[Collection(ClientTrees.Name)]
public sealed class RefusedSearchTests : IDisposable
{
    private static readonly BSONObject refused = new("""{"request":"failed"}""");

    private readonly TestClient client = TestClient.InCity();

    private DataEngine game => client.Game;
    private long sand => game.d.db.Long("playerInfo", "timeSand", "curPoints");

    public void Dispose() => client.Dispose();

    [Fact]
    public void The_price_of_a_refused_search_in_the_arena_is_paid_back_once()
    {
        // The limit lies above the balance, so a second refund would show up instead of
        // disappearing at a limit of 20,000.
        game.d.db["playerInfo"]["timeSand"].Set(("curPoints", 20_000), ("maxPoints", 22_000));
        var screen = client.UI.ctlArenaMatchUI;
        screen.reMatch();
        Assert.Equal((20_000 - game.getArenaSearchCost(), true), (sand, screen.pullingData));
        game.getArenaMatchCallback(refused);
        // The second, identical refusal finds no search in progress and must add nothing.
        game.getArenaMatchCallback(refused);
        Assert.Equal((20_000, false), (sand, screen.pullingData));
        client.Until(() => client.Shows("toaster") && client.Text("toaster/toasterText") == game.lng.getText("matchNotFound"), 10);
    }

    [Fact]
    public void Whoever_finds_the_same_opponents_in_the_arena_again_gets_his_sand_back()
    {
        game.d.db["playerInfo"]["timeSand"].Set(("curPoints", 20_000), ("maxPoints", 22_000));
        game.MeetOpponents();
        var screen = client.UI.ctlArenaMatchUI;
        // This first refresh makes the screen know the present opponents. The one after the search
        // then finds them unchanged, which is what triggers the refund.
        screen.refreshTargets();
        screen.reMatch();
        Assert.NotEqual(20_000, sand);
        screen.refreshTargets();
        Assert.Equal(20_000, sand);
    }

    /// <summary>The second press must cost nothing even if the server has already answered the first.</summary>
    [Theory]
    [InlineData("battleUI/tsMatchButton")]
    [InlineData("arenaUI/matchBtn")]
    public void Two_quick_presses_pay_for_only_one_search(string button)
    {
        game.MeetOpponents();
        foreach (var other in new[] { "second", "third", "fourth", "fifth" }) game.playerMatchList.AddField(other, game.playerMatchList["rival"].deepClone());
        client.UI.setPopupUI(client.Find(button.Split('/')[0]), "");
        // Earlier commands must be finished before the sand is set, or a late answer could disturb
        // the balance that is compared below.
        client.Until(() => game.r.cmds.Count == 0 && client.Shows(button), 60);
        game.d.db["playerInfo"]["timeSand"].Set(("curPoints", 20_000), ("maxPoints", 20_000));
        client.Click(button);
        client.Click(button);
        // Each screen has its own price, and it must be missing exactly once after two clicks.
        Assert.Equal(20_000 - (button.StartsWith("arena") ? game.getArenaSearchCost() : game.getMatchTS()), sand);
    }

    [Fact]
    public void When_a_search_for_expedition_opponents_is_refused_the_player_sees_a_message_and_can_go_on()
    {
        // No search was started here, so the wait state is set by hand and the callback alone has
        // to clear it.
        client.UI.waiting = true;
        game.getExpeditionMatchCallback(refused);
        Assert.False(client.UI.waiting);
        client.Until(() => client.Shows("toaster") && client.Text("toaster/toasterText") == game.lng.getText("NobodyFound"), 10);
    }
}
