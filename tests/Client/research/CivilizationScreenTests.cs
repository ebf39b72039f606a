using Quorvel.Client;
using Quorvel.Engine;

namespace Quorvel.Tests;

/// <summary>The screen of the civilizations: how it marks them, which one it shows first, and how it leads to a larger lab.</summary>
[Collection(ClientTrees.Name)]
public sealed class CivilizationScreenTests : IDisposable
{
    private readonly TestClient client = TestClient.InCity();

    public CivilizationScreenTests() => client.LoadCity();

    public void Dispose() => client.Dispose();

    /// <summary>
    /// A civilization with a gold card can be learned now. A lock means that the lab's level is too low or an earlier civilization isn't known
    /// yet. If only points are missing, the card is neither gold nor locked.
    /// </summary>
    [Theory]
    [InlineData(1, 4, 100_000, true, false)]
    [InlineData(1, 4, 0, false, false)]
    [InlineData(1, 1, 100_000, false, true)]
    [InlineData(0, 4, 100_000, false, true)]
    public void Only_civilizations_that_can_be_learned_now_are_gold(int unlocked, int lab, int points, bool gold, bool locked)
    {
        var db = client.Game.d.db;
        db["buildings"].SetField("evolutionLabLv", lab);
        db["playerInfo"]["civilizationRes"].Set(("curPoints", points), ("maxPoints", 100_000));
        db["civilizations"]["civilization7"].Set(("unlocked", unlocked), ("curStat", 0), ("upgrading", false));
        client.UI.setPopupUI(client.UI.civilizationUI, "");
        client.Advance(0.1);
        var card = client.Find("civilizationUI/civilization6").Get<CtlCivilizationItem>();
        Assert.Equal((gold ? "rowReady" : "row", gold, locked), (card.frame.Style, card.civReady.Active, card.civLocked.Active));
    }

    [Fact]
    public void A_lab_that_is_too_small_can_be_upgraded_from_the_screen_of_the_civilizations()
    {
        client.Game.d.db["buildings"].SetField("evolutionLabLv", 1);
        client.UI.ctlCivilizationUI.activeIndex = "7";
        client.UI.setPopupUI(client.UI.civilizationUI, "");
        client.Advance(0.1);
        client.Click("civilizationUI/labButton");
        Assert.Equal((client.UI.buildingUpgradeUI, "EvolutionLab"), (client.UI.activePopupUI, client.Game.d.db.Text("buildings", client.UI.activeBuildingID, "type")));
    }

    [Fact]
    public void Without_a_lab_the_button_opens_the_shop_where_one_can_be_built()
    {
        client.UI.evolutionLabObj.Destroy();
        client.Game.d.db["buildings"].SetField("evolutionLabLv", 0);
        client.UI.setPopupUI(client.UI.civilizationUI, "");
        client.Advance(0.1);
        Assert.Equal("Build", client.Text("civilizationUI/labButton"));
        client.Click("civilizationUI/labButton");
        Assert.True(client.Shows("shopBuildingUI/EvolutionLab"));
    }

    /// <summary>The player shouldn't have to scroll past all the civilizations that his people already know.</summary>
    [Fact]
    public void The_screen_opens_at_the_civilization_that_is_being_learned()
    {
        var db = client.Game.d.db;
        db["buildings"].SetField("evolutionLabLv", 20);
        for (var number = 1; number <= 30; number++) db["civilizations"]["civilization" + number].Set(("unlocked", 1), ("curStat", number < 29 ? 1 : 0), ("upgrading", number == 30));
        client.UI.setPopupUI(client.UI.civilizationUI, "");
        client.Advance(0.1);
        Assert.Equal("30", client.UI.ctlCivilizationUI.activeIndex);
        var card = client.Find("civilizationUI/civilization29");
        var view = card.GetInParents<ScrollView>().Object;
        Assert.InRange(view.FromScreen(card.ScreenPoint()).Y, 0, view.Height);
    }
}
