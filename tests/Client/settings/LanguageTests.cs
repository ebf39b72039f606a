namespace Quorvel.Tests;

[Collection(ClientTrees.Name)]
public sealed class LanguageTests
{
    [Fact]
    public void A_language_is_spoken_from_the_next_start_on()
    {
        using var server = new TestServer();
        using var folder = new TemporaryFolder();
        using (var client = new TestClient(server: server, data: folder.Path))
        {
            client.PlayAsGuest();
            client.Click("mainUI/btnGuide/(Button)");
            client.Click("guideUI/lngTab");
            client.Click("guideUI/flagDE");
            Assert.Equal("EN", client.Game.d.db["playerInfo"]["preferLng"].str);
            client.Click("guideUI/setBtn");
            Assert.Equal("Settings", client.Text("guideUI/title"));
        }
        using (var client = new TestClient(server: server, data: folder.Path))
        {
            client.Until(() => client.UI.initFinished, 60);
            client.Click("mainUI/btnGuide/(Button)");
            Assert.Equal("Optionen", client.Text("guideUI/title"));
        }
    }
}
