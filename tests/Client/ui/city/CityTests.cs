/*
 * Takes one client through a click on a building and then through placing a Bank and a Factory.
 * The steps share that client, so each one depends on what the steps before it left open. Apart
 * from the wait for the scene, the one thing checked is the popup's move button; the rest is
 * recorded in screenshots.
 */
using System.Numerics;
using Quorvel.Client;
using Quorvel.Engine;

namespace Quorvel.Tests;

[Collection(ClientTrees.Name)]
public class CityTests
{
    [Fact]
    public void A_newcomer_finds_his_palace()
    {
        using var client = TestClient.InCity();
        client.Until(() => client.UI.sceneLoaded, 5);
        client.Click("BuildingUICanvas/1");
        client.Advance(0.5);
        client.Screenshot("city2");
        Assert.True(client.Shows("buildingPopupButtons/buttonMove"));
        client.Click(new Vector2(300, 200));
        client.UI.unsetPopupUI();
        // Set before doBuild; the Factory later gets x -50, 150 away from the Bank.
        client.UI.clickPosition = new Vector3(-200, 60, 0);
        var shop = new SceneObject(client.Stage, "shop", client.UI.root).Add<BtnBuild>();
        shop.doBuild("Bank");
        client.Advance(0.7);
        client.Screenshot("city3");
        client.Click("temp/TempYes");
        client.Advance(0.7);
        client.Screenshot("city4");
        client.Advance(0.7);
        client.Screenshot("city5");
        client.Advance(1);
        client.Screenshot("city6");
        client.UI.clickPosition = new Vector3(-50, 60, 0);
        shop.doBuild("Factory");
        client.Advance(0.7);
        client.Click("temp/TempYes");
        client.Advance(0.7);
        client.Screenshot("city7");
    }
}
