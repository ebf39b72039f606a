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
        var restore = BreakDisk(client, disk);

        // The message must be above every other window: otherwise, the player can't close it.
        client.Find("roomUI").Active = true;
        Earn(client);
        client.Until(() => client.Shows("infoPopup"), 30);
        Assert.EndsWith("\n" + client.Platform.DataFolder.Replace('\\', '/'), client.Text("infoPopup/infoLable"));
        client.Click("infoPopup/okButton");
        client.Game.needRestart = true;
        client.Until(() => client.Shows("infoPopup"), 1);
        Assert.True(client.UI.initFinished);

        restore();
        var before = Saved(client);
        client.Until(() => Saved(client) != before, 10);
    }

    [Fact]
    public void A_player_who_closes_the_game_while_his_city_cant_be_saved_is_asked_again_until_it_is_saved_or_he_quits_anyway()
    {
        using var client = TestClient.InCity();
        client.Until(() => Nucleus.isIdle, 10);
        var before = Saved(client);
        var restore = BreakDisk(client, "full");
        Earn(client);
        client.Until(() => client.Game.d.isUnsaved, 30);
        client.Stage.Finish(Device.Patience);

        var asked = 0;
        client.Game.d.saveAtEnd(() => ++asked < 3);
        Assert.Equal((3, true), (asked, client.Game.d.isUnsaved));
        client.Game.d.saveAtEnd(() =>
        {
            if (++asked == 6) restore();
            return true;
        });
        Assert.Equal(6, asked);
        Assert.NotEqual(before, Saved(client));
    }

    private static void Earn(TestClient client)
    {
        client.Game.d.playerInfo.SetField("gem", client.Game.d.playerInfo["gem"].n + 1);
        client.Game.syncLocalDB();
    }

    private static string Saved(TestClient client) => File.ReadAllText(Path.Combine(client.Platform.DataFolder, "save", "checksums"));

    /// <summary>Returns the method that makes the disk usable again.</summary>
    private static Action BreakDisk(TestClient client, string disk)
    {
        var (data, moved) = (client.Platform.DataFolder, client.Platform.DataFolder + "-moved");
        var save = Path.Combine(data, "save");
        Directory.Move(disk == "full" ? save : data, moved);
        if (disk == "full") File.WriteAllText(save, "");
        else Directory.CreateDirectory(data);
        return () =>
        {
            if (disk == "full") File.Delete(save);
            else Directory.Delete(data, recursive: true);
            Directory.Move(moved, disk == "full" ? save : data);
        };
    }
}
