/*
 * Checks how the name of a system language becomes one of the game's codes, and that a language
 * chosen in the guide is used only from the next start on.
 */
using Quorvel.Client;

namespace Quorvel.Tests;

[Collection(ClientTrees.Name)]
public sealed class LanguageTests
{
    /// <summary>
    /// For Chinese, the rest of the name decides between TW and CN. A language without a code of
    /// its own, such as pt-BR, becomes EN.
    /// </summary>
    [Theory]
    [InlineData("DE", "DE")]
    [InlineData("de-AT", "DE")]
    [InlineData("zh-tw", "TW")]
    [InlineData("zh-Hant-HK", "TW")]
    [InlineData("ZH", "CN")]
    [InlineData("pt-BR", "EN")]
    public void A_system_language_is_understood_in_capital_and_small_letters(string system, string code) => Assert.Equal(code, DataEngine.languageCode(system));

    [Fact]
    public void A_new_language_is_used_after_the_next_start()
    {
        using var server = new TestServer();
        // Both clients use this folder, so the second finds the account and the choice of the
        // first, which is disposed before the second starts.
        using var folder = new TemporaryFolder();
        using (var client = new TestClient(server: server, data: folder.Path))
        {
            client.PlayAsGuest();
            client.Click("mainUI/btnGuide/(Button)");
            client.Click("guideUI/lngTab");
            client.Click("guideUI/flagDE");
            Assert.Equal("EN", client.Game.d.db["playerInfo"]["preferLng"].str);
            client.Click("guideUI/setBtn");
            // The choice has been confirmed, but the running game still shows English.
            Assert.Equal("Settings", client.Text("guideUI/title"));
        }
        using (var client = new TestClient(server: server, data: folder.Path))
        {
            client.Until(() => client.Game?.lng is not null, 5);
            Assert.Equal("DE", client.Game.lng.lngName);
            client.Until(() => client.UI.initFinished, 60);
            client.Click("mainUI/btnGuide/(Button)");
            Assert.Equal("Optionen", client.Text("guideUI/title"));
            // Large capital cities have a name in each language.
            client.Until(() => client.Game.cityData is not null, 60);
            Assert.Equal(["Moskau", "Peking"], client.Game.cityData.keys.Where(id => id.StartsWith("52abcab2") || id.StartsWith("a5b8f6b4")).Select(client.UI.getCityName).Order());
        }
    }
}
