using Quorvel.Client;
using Quorvel.Engine;

namespace Quorvel.Tests;

[Collection(ClientTrees.Name)]
public class ScreenFilesTests
{
    /// <summary>Opens every screen in every language. What it finds is told with file and line, all at once.</summary>
    [Theory]
    [InlineData(960, 640)]
    [InlineData(1920, 1080)]
    [InlineData(2560, 1080)]
    public void Every_screen_is_sound(int width, int height)
    {
        using var client = TestClient.InCity(width: width, height: height);
        client.LoadCity();
        client.Furnish();
        var check = new ScreenCheck(client.Stage);
        // It would close again what the game doesn't want open now.
        client.UI.Enabled = false;
        foreach (var language in Names.Languages)
        {
            client.Game.lng = new WatchedTexts(language, client.Game, check);
            client.Stage.Screens.Translate = client.Game.lng.getText;
            client.UI.ctlNormal.initVar();
            check.Run(language);
            for (var building = 1; building <= SampleCity.Buildings.Length; building++)
            {
                client.UI.activeBuildingID = building.ToString();
                check.Look(client.UI.buildingInfoUI);
                check.Look(client.UI.buildingUpgradeUI);
            }
        }
        var faults = check.Faults.OrderBy(f => f.File, StringComparer.Ordinal).ThenBy(f => f.Line).ToList();
        Assert.True(faults.Count == 0, "\n" + string.Join('\n', faults));
    }

    private sealed class WatchedTexts : LngManager
    {
        private readonly ScreenCheck check;

        public WatchedTexts(string language, DataEngine game, ScreenCheck check)
        {
            this.check = check;
            init(language, game);
        }

        public override string getText(string key)
        {
            if (!mgr.ContainsKey(key)) check.Report($"there is no text \"{key}\"");
            return base.getText(key);
        }
    }
}
