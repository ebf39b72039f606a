using Quorvel.Client;

namespace Quorvel.Tests;

[Collection(ClientTrees.Name)]
public sealed class FullDiskTests
{
    /// <summary>A file in the place of the folder "save" keeps the game from storing anything, as a full disk would.</summary>
    [Fact]
    public void The_player_is_told_if_what_he_does_isnt_being_stored_and_it_is_stored_as_soon_as_there_is_room()
    {
        using var client = TestClient.InCity();
        client.Until(() => Nucleus.isIdle, 10);
        var save = Path.Combine(client.Platform.DataFolder, "save");
        Directory.Delete(save, recursive: true);
        File.WriteAllText(save, "");

        client.Game.d.playerInfo.SetField("gem", client.Game.d.playerInfo["gem"].n + 1);
        client.Game.syncLocalDB();
        client.Until(() => client.Shows("infoPopup"), 30);
        Assert.EndsWith(client.Platform.DataFolder.Replace('\\', '/'), client.Text("infoPopup/infoLable"));

        File.Delete(save);
        client.Until(() => File.Exists(Path.Combine(save, "checksums")), 10);
    }
}
