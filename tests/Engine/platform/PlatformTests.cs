/*
 * Checks the borders between the game and the system: opening web addresses, finishing work before
 * the program ends, and reading preferences. Work registered with BeforeQuit is run by Finish,
 * which returns whether all of it ended within the given time. Some of that work depends on the
 * stage or on the callback of Finish, so the tests also show what Finish must keep doing while it
 * waits.
 */
using Quorvel.Engine;

namespace Quorvel.Tests;

public class PlatformTests
{
    /// <summary>
    /// The scheme may be in capitals, but must be https and must be followed by a host, which
    /// "https:" lacks.
    /// </summary>
    [Theory]
    [InlineData("https://example.com/a?b=c", true)]
    [InlineData("HTTPS://example.com", true)]
    [InlineData("http://example.com", false)]
    [InlineData("file:///etc/passwd", false)]
    [InlineData("javascript:alert(1)", false)]
    [InlineData("https:", false)]
    [InlineData("/bin/sh", false)]
    [InlineData("", false)]
    public void Only_complete_https_addresses_are_opened(string address, bool shown) =>
        Assert.Equal(shown, new PlainPlatform().OpenWebAddress(address));

    [Fact]
    public void All_registered_work_is_done_before_the_program_ends()
    {
        var stage = new Stage();
        var done = new List<string>();
        // The failure mustn't keep the other work from running, and Finish still returns true.
        stage.BeforeQuit("one that fails", () => throw new IOException("expected by this test"));
        stage.BeforeQuit("one that needs the stage", () =>
        {
            var saved = new TaskCompletionSource();
            // The task ends only when the posted action has run. Finish therefore has to go on
            // running posted work while it waits, or it would wait in vain until its time is up.
            Task.Run(() => stage.Post(() => { done.Add("posted"); saved.SetResult(); }));
            return saved.Task;
        });
        // Disposing of the registration takes the work off the list.
        stage.BeforeQuit("one called off", () => { done.Add("called off"); return Task.CompletedTask; }).Dispose();

        Assert.True(stage.Finish(Device.Patience));
        Assert.Equal(["posted"], done);

        stage.BeforeQuit("one that never ends", () => new TaskCompletionSource().Task);
        Assert.False(stage.Finish(TimeSpan.FromMilliseconds(20)));
    }

    /// <summary>If the system hangs, the game gets no further than hiding the window.</summary>
    [Theory]
    [InlineData(false, "saved, hidden")]
    [InlineData(true, "hidden, saved")]
    public void The_window_is_hidden_after_everything_has_been_saved_unless_that_takes_too_long(bool slow, string expected)
    {
        var (stage, done, hidden) = (new Stage(), new List<string>(), new TaskCompletionSource());
        stage.BeforeQuit("saving", async () =>
        {
            // Slow saving waits for the callback that hides the window, so Finish must call it
            // before the work is done.
            if (slow) await hidden.Task;
            done.Add("saved");
        });
        Assert.True(stage.Finish(Device.Patience, left =>
        {
            // There is time left in the callback only if work is still pending.
            Assert.Equal(slow, left > TimeSpan.Zero);
            done.Add("hidden");
            hidden.SetResult();
        }));
        Assert.Equal(expected, string.Join(", ", done));
    }

    [Fact]
    public void Preferences_that_another_program_has_locked_are_kept()
    {
        using var folder = new TemporaryFolder();
        folder.Write("preferences.json", """{"localAccounts":"all"}""");
        // FileShare.None makes a second attempt to open the file fail. The lock is gone before the
        // content is read below.
        using (new FileStream(Path.Combine(folder.Path, "preferences.json"), FileMode.Open, FileAccess.ReadWrite, FileShare.None))
            Assert.Throws<IOException>(() => Preferences.Open(folder.Path));
        Assert.Equal("""{"localAccounts":"all"}""", folder.Read("preferences.json"));
    }
}
