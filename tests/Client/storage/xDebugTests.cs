/*
 * Checks that the two log switches work separately and that a disabled log costs nothing. The
 * tests set the static switches of xDebug, write lines and look at what LogLines has collected.
 */
using Quorvel.Client;

namespace Quorvel.Tests;

[Collection(ClientTrees.Name)]
public sealed class xDebugTests
{
    [Theory]
    [InlineData(false, false)]
    [InlineData(true, false)]
    [InlineData(false, true)]
    public void Each_switch_turns_on_only_its_own_log_lines(bool game, bool link)
    {
        using var log = new LogLines();
        (xDebug.allowLog, xDebug.allowRLog) = (game, link);
        var failure = new InvalidOperationException("xd-failure");

        xDebug.Log("xd-game");
        xDebug.LogR("xd-link");
        xDebug.LogError(failure);
        xDebug.LogRError(failure);

        Assert.Equal(game, log.Infos.Contains("xd-game"));
        Assert.Equal(link, log.Infos.Contains("xd-link"));
        // Both error calls log the same text, so exactly one line shows that only the matching
        // switch let its call through.
        Assert.Equal(game || link ? 1 : 0, log.Errors.Count(line => line == failure.ToString()));
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void The_values_in_a_log_line_are_computed_only_if_the_log_is_on(bool on)
    {
        using var log = new LogLines();
        xDebug.allowLog = on;
        var asked = 0;
        // Counts its own calls, so the number shows whether a log line's placeholders were
        // evaluated.
        int Chests() => ++asked;

        xDebug.Log($"xd-info {Chests()} chests");
        xDebug.LogError($"xd-error {Chests():00} chests");

        Assert.Equal(on ? 2 : 0, asked);
        Assert.Equal(on, log.Infos.Contains("xd-info 1 chests"));
        // This is the second call of Chests, hence 2, and the format 00 makes it "02".
        Assert.Equal(on, log.Errors.Contains("xd-error 02 chests"));
    }
}
