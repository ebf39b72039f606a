using Quorvel.Client;

namespace Quorvel.Tests;

/// <summary>Plays a whole expedition with the mouse, from training its soldiers to leaving it after the last fight, with interruptions.</summary>
public sealed class ExpeditionPlayedTests : PlayedGame
{
    private XSONObject expedition => player["expedition"];
    private long army => Names.Units.Sum(type => expedition.Long("units", type, "own"));

    private void Open()
    {
        client.ExpectOpen("expedition");
        client.Click("mainUI/battleButtonInner");
        // This click only closes the guide's hint.
        client.Click("battleEntranceUI/title");
        client.Click("battleEntranceUI/expeditionTile");
        client.Until(() => client.Shows("expeditionUI"), 30);
        client.Advance(0.3);
    }

    private void Order(int soldiers)
    {
        client.Click("expeditionUI/trainButton");
        client.Click("expeditionTrainUI/lightInfantryRow/trainCount");
        client.Type(soldiers.ToString());
        client.Press(Engine.Key.Enter);
        client.Click("expeditionTrainUI/btnTrain");
        client.Click("expeditionTrainUI/btnFinish");
    }

    [Fact]
    public void A_player_who_is_interrupted_can_go_on_with_his_expedition()
    {
        player["money"].Set(("maxPoints", 90_000_000), ("curPoints", 80_000_000));
        player["timeSand"].Set(("maxPoints", 90_000_000), ("curPoints", 80_000_000));
        player.Set(("maxPopulation", 400), ("gem", 1000));
        Grow(palace: 5, barrack: 6, soldiers: 200);

        Open();
        Assert.False(client.Find("expeditionUI/attackBtn").Get<Engine.Button>().Interactable);
        Assert.Equal("Train some soldiers first.", client.Text("expeditionUI/phase1UI/words"));
        // A press on a city shows its soldiers, and hides those of the city that was shown before.
        client.Click("expeditionUI/enemy4/city");
        Assert.Equal((false, true), (client.Shows("expeditionUI/enemy0/details"), client.Shows("expeditionUI/enemy4/details")));
        Order(120);
        Assert.Equal(120, army);
        client.Click("expeditionUI/attackBtn");
        client.Until(() => game.getExpeditionFights() == 1, 3);
        // The losses of a fight aren't shown before its end.
        var afterFirst = army;
        client.Advance(1);
        Assert.Equal("120", client.Text("expeditionUI/lightInfantryLeft/ownCount"));
        client.Until(() => game.getExpeditionFights() == 2, 30);
        Assert.Equal(afterFirst.ToString(), client.Text("expeditionUI/lightInfantryLeft/ownCount"));
        var (left, opponents) = (army, game.expeditionOppList.keys.ToList());
        Assert.InRange(left, 1, 119);
        client.Advance(11);
        client.Click("expeditionUI/enemy0/battleChest");
        Assert.Equal("expedition", client.UI.ctlRewardUI.rewardSourece);
        // The window with a chest's rewards has a button that opens the next chest, as long as there is one.
        client.Click("rewardUI/nextButton");
        Assert.True(game.getExpeditionFight(1).Flag("claimed"));
        client.Click("rewardUI/okTitle");
        var fights = game.getExpeditionFights();

        KillAndStart();
        Assert.Equal(fights, game.getExpeditionFights());
        client.Click("mainUI/battleButtonInner");
        Assert.Equal($"{game.getExpeditionVictories()} / {opponents.Count}", client.Text("battleEntranceUI/expeditionChests"));
        client.Press(Engine.Key.Escape);
        Open();
        Assert.Equal(opponents, game.expeditionOppList.keys);
        // The chest is already empty, so a press does nothing.
        client.Click("expeditionUI/enemy0/battleChest");
        Assert.False(client.Shows("rewardUI"));
        client.Until(game.isExpeditionLost, 200);
        Assert.Equal(0, army);

        // On another device, the player sees the defeat, too, and can undo it for gems.
        Return(device: 1);
        Open();
        var (lost, gems) = (game.getExpeditionFights(), player.Long("gem"));
        client.Click($"expeditionUI/enemy{lost - 1}/expeditionResetBtn");
        client.Click("confirmUI/okButton");
        Assert.Equal((120, lost - 1), (army, game.getExpeditionFights()));
        // The price of reviving the army is what its soldiers cost in money, converted to gems.
        Assert.Equal(gems - game.calcResourceToGem((int)(120 * db.Long("units", "lightInfantry", "price")), "money"), player.Long("gem"));
        client.Until(game.isExpeditionOver, 200);

        client.Press(Engine.Key.Escape);
        client.Click("confirmUI/okButton");
        Assert.Equal((false, 0), (game.isExpeditionRunning(), army));
        client.Click("mainUI/battleButtonInner");
        Assert.True(client.Shows("battleEntranceUI/expeditionCover"));

        // The wait for the next campaign or expedition can be skipped for as many gems as its tile says.
        db["battles"].SetField("aiNextAvaiable", game.d.serverTime + 9_000_000);
        client.Advance(0.3);
        foreach (var tile in new[] { "campaign", "expedition" })
        {
            client.Click($"battleEntranceUI/{tile}ResetBtn");
            Assert.Equal(client.Text($"battleEntranceUI/{tile}ResetPrice"), client.Text("gemUsageUI/price"));
            client.Click("gemUsageUI/closeButton");
        }

        // A day later, the next expedition can begin.
        server.Now += 24 * 3_600_000;
        client.Until(() => !client.Shows("battleEntranceUI/expeditionCover"), 120);
    }
}
