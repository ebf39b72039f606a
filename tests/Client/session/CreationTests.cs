/*
 * Checks which accounts a client offers on a device and which data folder it then uses. Start
 * writes a list of accounts into the Preferences before it creates a TestClient on the temporary
 * folder, so the client finds the list when it starts. One test writes only auth.db files and
 * reads the list that the client has made from them. The tests then click through the start screen
 * and compare its rows with Game.persistentPath. Preferences is static and outlives a test, so
 * what a test sets there has to be removed again.
 */
using Quorvel.Client;
using Quorvel.Engine;

namespace Quorvel.Tests;

[Collection(ClientTrees.Name)]
public sealed class CreationTests : IDisposable
{
    private readonly TemporaryFolder folder = new();

    public CreationTests() => Preferences.Open(folder.Path);

    public void Dispose()
    {
        Preferences.Remove("localAccounts");
        Preferences.Save();
        folder.Dispose();
    }

    private TestClient Start(params string[] names)
    {
        // The first name gets FileIO.FirstAccount as its prefix, the others "id-" and their name:
        // Start("anna", "ben") gives ben the prefix id-ben. Without names the list becomes {}.
        var accounts = names.Select((name, at) => $$"""
            "id-{{name}}":{"uuid":"id-{{name}}","username":"{{name}}","password":"","prefix":"{{(at == 0 ? FileIO.FirstAccount : "id-" + name)}}"}
            """);
        Preferences.Set("localAccounts", $"{{{string.Join(",", accounts)}}}");
        return new TestClient(data: folder.Path);
    }

    [Fact]
    public void Several_accounts_are_offered_and_the_chosen_one_has_its_own_folder()
    {
        folder.Write("id-cleo/EN.bytes", """{"BtnTry":"Play at once"}""");
        using var client = Start("anna", "ben", "cleo");
        // Three accounts fill the rows 0 to 2, so row 3 must be absent.
        Assert.Equal((false, true, false), (client.Shows("startUI/initUI"), client.Shows("startUI/accountRow2"), client.Shows("startUI/accountRow3")));
        Assert.False(client.Shows("startUI/accountRow0/deleteBtn"));

        client.Click("startUI/accountRow1/deleteBtn");
        // The row stays until the player confirms. After that the later rows move up, so cleo
        // takes row 1.
        Assert.Equal("ben", client.Text("startUI/accountRow1/username"));
        client.Click("confirmUI/okButton");
        Assert.Equal(("anna", "cleo", false), (client.Text("startUI/accountRow0/username"), client.Text("startUI/accountRow1/username"), client.Shows("startUI/accountRow2")));

        client.Click("startUI/accountRow1");
        Assert.True(client.Game.enableFinished && client.UI.waiting);
        Assert.Equal(Path.Combine(client.Platform.DataFolder, "id-cleo"), client.Game.persistentPath);
        Assert.Equal("Play at once", client.Game.lng.getText("BtnTry"));
    }

    /// <summary>The player has also made a copy of his files, which isn't another account.</summary>
    [Theory]
    [InlineData("quorvel id-ben", true)]
    [InlineData("id-ben", false)]
    public void No_account_is_lost_with_the_list_of_them(string places, bool hasFirst)
    {
        if (hasFirst) folder.Write("auth.db", """{"uuid":"id-anna","username":"anna","password":""}""");
        folder.Write("id-ben/auth.db", """{"uuid":"id-ben","username":"ben","password":""}""");
        folder.Write("old files/auth.db", """{"uuid":"id-anna","username":"anna","password":""}""");
        using var client = new TestClient(data: folder.Path);
        // In the second case only the copy in "old files" names id-anna, and still it isn't
        // listed: the name of its folder differs from the id inside.
        Assert.Equal(places, string.Join(' ', new BSONObject(Preferences.GetText("localAccounts")).list.Select(account => account["prefix"].str)));
        // A single account opens without a list, so there is no row to click.
        if (hasFirst) client.Click("startUI/accountRow1");
        Assert.Equal(Path.Combine(client.Platform.DataFolder, "id-ben"), client.Game.persistentPath);
    }

    [Fact]
    public void A_long_list_of_accounts_scrolls_and_a_guests_account_is_removed_only_after_the_player_confirms()
    {
        using var client = Start([.. Enumerable.Range(0, 14).Select(at => "name" + at)]);
        var accounts = new BSONObject(Preferences.GetText("localAccounts"));
        accounts["id-name12"].SetField("isAuto", true);
        Preferences.Set("localAccounts", accounts.ToString());
        // The client started with the list as it was before the change, so it has to load the list
        // again.
        client.Game.loadAccountsUI();
        client.Advance(0.1);

        client.Click("startUI/accountRow12/deleteBtn");
        Assert.Contains("name12", client.Text("confirmUI/infoLable"));
        client.Click("confirmUI/noButton");
        Assert.Equal("name12", client.Text("startUI/accountRow12/username"));
        client.Click("startUI/accountRow12/deleteBtn");
        client.Click("confirmUI/okButton");
        // Of the accounts 0 to 13, number 12 is gone, so name13 moves from row 13 to row 12.
        Assert.Equal(("name13", false), (client.Text("startUI/accountRow12/username"), client.Shows("startUI/accountRow13")));

        client.Click("startUI/accountRow12");
        Assert.Equal(Path.Combine(client.Platform.DataFolder, "id-name13"), client.Game.persistentPath);
    }

    [Fact]
    public void The_devices_settings_apply_from_the_start()
    {
        Preferences.Set("Mute", 1);
        Preferences.Set("QualityLevel", 2);
        using (var client = Start())
            Assert.Equal((true, true, 2), (client.Stage.Sound.Muted, client.Stage.Sound.Paused, client.Platform.Quality));
        // Dispose removes only the accounts, so this test takes back its own settings.
        Preferences.Remove("Mute");
        using (var client = Start())
            Assert.Equal((false, false), (client.Stage.Sound.Muted, client.Stage.Sound.Paused));
        Preferences.Remove("QualityLevel");
    }

    [Theory]
    [InlineData()]
    [InlineData("anna")]
    public void A_player_with_one_account_or_none_gets_no_list_of_accounts(params string[] names)
    {
        using var client = Start(names);
        Assert.True(client.Game.enableFinished && client.Shows("startUI/initUI"));
        // The first account uses the data folder itself, not a folder within it.
        Assert.Equal(client.Platform.DataFolder, client.Game.persistentPath);
    }
}
