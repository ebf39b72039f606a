/*
 * Checks that Preferences keeps its values in preferences.json, also after a failed write or with
 * a damaged file. Preferences is static, so the tests share its state, and each opens a temporary
 * folder of its own first. Opening the same folder again stands for the next run of the game.
 */
using Quorvel.Engine;

namespace Quorvel.Tests;

[Collection(ClientTrees.Name)]
public sealed class PreferencesTests : IDisposable
{
    private readonly TemporaryFolder folder = new();

    public void Dispose()
    {
        // A change can reach the disk after Set has returned, so what is pending is written while
        // the folder still exists.
        Preferences.Save();
        folder.Dispose();
    }

    [Fact]
    public void Values_are_kept_between_runs()
    {
        Preferences.Open(folder.Path);
        Preferences.Set("name", "安娜 \"A\"\n");
        // This is 2 to the power of 53, plus 1. A double can't hold it, and would give back a
        // number ending in 992.
        Preferences.Set("version", 9_007_199_254_740_993);
        Preferences.Set("gone", 1);
        Preferences.Remove("gone");

        Preferences.Open(folder.Path);

        Assert.Equal("安娜 \"A\"\n", Preferences.GetText("name"));
        Assert.Equal(9_007_199_254_740_993, Preferences.GetNumber("version"));
        Assert.False(Preferences.Has("gone"));
        Assert.Equal(0, Preferences.GetNumber("gone"));
        Assert.Equal("EN", Preferences.GetText("gone", "EN"));
    }

    [Fact]
    public void A_change_that_couldnt_be_stored_is_stored_with_the_next_one()
    {
        Preferences.Open(folder.Path);
        var file = Path.Combine(folder.Path, "preferences.json");
        // A folder with the file's name makes writing fail.
        Directory.CreateDirectory(file);
        Preferences.Set("first", 1);
        Preferences.Save();
        Directory.Delete(file);

        Preferences.Set("second", 2);
        Assert.True(SpinWait.SpinUntil(() => File.Exists(file) && File.ReadAllText(file) is var text && text.Contains("first") && text.Contains("second"), Device.Patience));
    }

    /// <summary>
    /// The file is empty, cut off, a list instead of an object, or has an object as a value.
    /// </summary>
    [Theory]
    [InlineData("")]
    [InlineData("{\"name\":\"an")]
    [InlineData("[1,2]")]
    [InlineData("{\"name\":{}}")]
    public void A_damaged_file_is_kept_and_a_new_one_is_started(string content)
    {
        var file = Path.Combine(folder.Path, "preferences.json");
        File.WriteAllText(file, content);

        Preferences.Open(folder.Path);
        Assert.Equal("", Preferences.GetText("name"));
        Preferences.Set("name", "anna");
        Preferences.Open(folder.Path);

        Assert.Equal("anna", Preferences.GetText("name"));
        Assert.Equal(content, File.ReadAllText(file + ".damaged"));
    }
}
