using Quorvel.Client;

namespace Quorvel.Tests;

[Collection(ClientTrees.Name)]
public class TrainingTests
{
    /// <summary>Typed or slid, never more soldiers are ordered than the camps have room for, and never fewer than none.</summary>
    [Fact]
    public void An_order_keeps_to_the_room_that_is_free()
    {
        using var client = TestClient.InCity();
        client.Furnish();
        var player = client.Game.d.db["playerInfo"];
        client.UI.setPopupUI(client.UI.barrackTrainUI, "");
        client.Advance(0.1);
        var screen = client.UI.trainUI.Get<CtlTrainUI>();
        var siege = screen.trainItems.Find(item => item.unitType == "longRange");
        foreach (var (room, typed, slid, count, share) in new[]
            { (10, "5", -1f, 3, 0.9f), (10, "-4", -1, 0, 0), (10, "2", -1, 2, 0.6f), (7, "", 0.5f, 1, 0.5f), (10, "", 1, 3, 1), (0, "9", -1, 0, 0) })
        {
            player.SetField("maxPopulation", player.Long("currentPopulation") + room);
            if (slid >= 0) siege.slider.Value = slid;
            else
            {
                siege.trainCountInputField.Value = typed;
                siege.endInputTrainCount();
            }
            Assert.Equal((count, count.ToString(), share), (screen.trainData.Int("longRangeAmount"), siege.trainCountInputField.Value, siege.slider.Value));
        }
        Assert.False(screen.canTrain);

        // What can't be read leaves the order as it was, and the field says what stands in it.
        player.SetField("maxPopulation", player.Long("currentPopulation") + 10);
        foreach (var typed in new[] { "2", "", "many", "99999999999" })
        {
            siege.trainCountInputField.Value = typed;
            siege.endInputTrainCount();
            Assert.Equal((2, "2", 0.6f), (screen.trainData.Int("longRangeAmount"), siege.trainCountInputField.Value, siege.slider.Value));
        }
    }
}
