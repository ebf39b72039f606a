using Quorvel.Client;
using Quorvel.Engine;
using Quorvel.Tests;

namespace Quorvel.Bench;

/// <summary>Writes a picture of every screen, in chosen sizes and languages, into the folder "screenshots". Screens and sprites come straight from their files: no build between looks.</summary>
static class ScreenPictures
{
    /// <param name="args">Sizes such as 1920x1080, languages such as de, and parts of the names of screens; any of them may be left out.</param>
    public static int Write(string[] args)
    {
        var sizes = args.Where(a => char.IsDigit(a[0])).Select(a => a.Split('x').Select(int.Parse).ToArray()).DefaultIfEmpty([960, 640]).ToList();
        var languages = args.Where(a => a.Length == 2).DefaultIfEmpty("en").ToList();
        var names = args.Where(a => !char.IsDigit(a[0]) && a.Length > 2).ToList();
        using var files = new TemporaryFolder();
        ReadSources(files.Path);
        foreach (var language in languages)
        {
            foreach (var size in sizes)
            {
                using var client = TestClient.InCity(language, size[0], size[1]);
                client.Advance(1);
                client.LoadCity();
                client.Furnish();
                Talk(client);
                // It would close again what the game doesn't want open now.
                client.UI.Enabled = false;
                var start = client.Find("startUI");
                foreach (var (name, screen, building) in client.Stage.Screens.All.SelectMany(Looks))
                {
                    if (names.Count > 0 && !names.Exists(n => name.Contains(n, StringComparison.OrdinalIgnoreCase))) continue;
                    (client.UI.activeBuildingID, client.UI.activeBuildingObj) = (building, client.UI.buildingUIRoot.Child(building));
                    // What else asks for an answer in its place makes room for it.
                    var others = screen.Parent.Children.Where(item => item.Active && item != screen && item.Get<Dialog>() is not null).ToList();
                    var before = screen.Active;
                    others.ForEach(item => item.Active = false);
                    client.UI.mainUI.Active = !(start.Active = screen.IsBelow(start));
                    client.Game.startInitUI.Active = screen == start;
                    for (var at = screen; at.Parent is not null; at = at.Parent) at.Active = true;
                    client.Advance(0.5);
                    Console.WriteLine(client.Screenshot($"{name}-{size[0]}x{size[1]}-{language}"));
                    for (var at = screen.Parent; client.Stage.Screens.All.Values.Contains(at); at = at.Parent) at.Active = false;
                    screen.Active = before;
                    others.ForEach(item => item.Active = true);
                }
            }
        }
        return 0;
    }

    /// <summary>The popups of a building look different for each type, as in "buildingInfoUI-Bank".</summary>
    private static IEnumerable<(string Name, SceneObject Screen, string Building)> Looks(KeyValuePair<string, SceneObject> screen) => screen.Key is "buildingInfoUI" or "buildingUpgradeUI" or "buildingPopupButtons"
        ? SampleCity.Buildings.Select((building, at) => ($"{screen.Key}-{building.Type}", screen.Value, (at + 1).ToString()))
        : [(screen.Key, screen.Value, "")];

    /// <summary>Gives the screens that others fill something to say.</summary>
    private static void Talk(TestClient client)
    {
        var (game, ui) = (client.Game, client.UI);
        var news = game.lng.getText("ClientVersionError");
        game.r.announcementMsg = string.Join("\\n", Enumerable.Repeat(news, 4));
        ui.popInfo(news);
        ui.infoPopup.Active = false;
        game.gemUsageInfo = new XSONObject("""{"price":12}""");
        game.gemUsageInfo.SetField("promMsg", game.lng.getText("GemRequestBuilding"));
        game.ctlGemUsageUI.allowUpdate = true;
        ui.chatToasterContent.Get<Text>().Value = game.lng.getText("RegPwdIllegal");
        client.Until(() => ui.toastMsg.toastQueue.Count == 0, 60);
        ui.toastMsg.toast(game.lng.getText("RegPwdIllegal"), "green");
        client.Advance(0.1);
        ui.toastMsg.Enabled = ui.toastMsg.toaster.Active = false;
        ui.chatToasterPlayer.Get<Text>().Value = "Konstantin";
        ui.chatToasterNation.Get<Image>().SpriteName = "GR";
        foreach (var text in new[] { "RegNameLeast", "MaxPwd" }) ui.toastMsgFast.toast(game.lng.getText(text));
        foreach (var strip in new[] { ui.bcToasterContainer, ui.helpToasterContainer })
        {
            (strip.Get<TextAutoPlay2>().scrollTimeLeft, strip.Get<TextAutoPlay2>().speed) = (9, 700);
            strip.GetInChildren<Text>().Value = news;
        }
    }

    private static void ReadSources(string copies)
    {
        var client = Path.Combine(TestClient.ProjectFolder, "src", "Client");
        var screens = Directory.CreateDirectory(Path.Combine(copies, "Screens")).FullName;
        foreach (var file in Directory.EnumerateDirectories(client).Where(folder => Path.GetFileName(folder) is not ("Resources" or "bin" or "obj"))
            .SelectMany(theme => Directory.EnumerateFiles(theme, "*.xml", SearchOption.AllDirectories)))
            File.Copy(file, Path.Combine(screens, Path.GetFileName(file)));
        Resources.Register(Path.Combine(client, "Resources"));
        Resources.Register(copies);
    }
}
