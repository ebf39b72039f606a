using Quorvel.Client;

namespace Quorvel.Tests;

[Collection(ClientTrees.Name)]
public sealed class FullDiskTests
{
    /// <summary>
    /// A file in the place of the folder "save" keeps the game from storing anything, as a full disk would. An empty folder is what is often left of a disk that
    /// was pulled out.
    /// </summary>
    [Theory]
    [InlineData("full")]
    [InlineData("pulled out")]
    public void The_player_is_told_if_his_city_cant_be_saved_and_it_is_saved_as_soon_as_that_is_possible(string disk)
    {
        using var client = TestClient.InCity();
        client.Until(() => Nucleus.isIdle, 10);
        var (data, moved) = (client.Platform.DataFolder, client.Platform.DataFolder + "-moved");
        var save = Path.Combine(data, "save");
        Directory.Move(disk == "full" ? save : data, moved);
        if (disk == "full") File.WriteAllText(save, "");
        else Directory.CreateDirectory(data);

        // The message must be above every other window: otherwise, the player can't close it.
        client.Find("roomUI").Active = true;
        client.Game.d.playerInfo.SetField("gem", client.Game.d.playerInfo["gem"].n + 1);
        client.Game.syncLocalDB();
        client.Until(() => client.Shows("infoPopup"), 30);
        Assert.EndsWith("\n" + data.Replace('\\', '/'), client.Text("infoPopup/infoLable"));
        client.Click("infoPopup/okButton");
        client.Game.needRestart = true;
        client.Until(() => client.Shows("infoPopup"), 1);
        Assert.True(client.UI.initFinished);

        if (disk == "full") File.Delete(save);
        else Directory.Delete(data, recursive: true);
        Directory.Move(moved, disk == "full" ? save : data);
        var before = File.ReadAllText(Path.Combine(save, "checksums"));
        client.Until(() => File.ReadAllText(Path.Combine(save, "checksums")) != before, 10);
    }
}
