using Quorvel.Client;
using Quorvel.Engine;

namespace Quorvel.Tests;

[Collection(ClientTrees.Name)]
public class ScreenFilesTests
{
    private static readonly string[] Languages = ["en", "zh-CN", "zh-TW", "ja", "de", "fr", "es", "ru", "ar"];

    /// <summary>Opens every screen in every language. What it finds is told with file and line, all at once.</summary>
    [Fact]
    public void Every_screen_is_sound()
    {
        var faults = new HashSet<ScreenFault>();
        foreach (var language in Languages)
        {
            using var client = new TestClient(language);
            var check = new ScreenCheck(client.Stage);
            client.Game.lng = new WatchedTexts(client.Game, check);
            client.Stage.Screens.Translate = client.Game.lng.getText;
            // It would close again what the game doesn't want open now.
            client.UI.Enabled = false;
            check.Run(client.Game.clientLng);
            faults.UnionWith(check.Faults);
        }
        Assert.True(faults.Count == 0, "\n" + string.Join('\n', faults.OrderBy(f => f.File, StringComparer.Ordinal).ThenBy(f => f.Line)));
    }

    private sealed class WatchedTexts : LngManager
    {
        private readonly ScreenCheck check;

        public WatchedTexts(DataEngine game, ScreenCheck check)
        {
            this.check = check;
            init(game.clientLng, game);
        }

        public override string getText(string key)
        {
            if (!mgr.ContainsKey(key)) check.Report($"there is no text \"{key}\"");
            return base.getText(key);
        }
    }
}
