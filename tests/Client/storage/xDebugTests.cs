using Quorvel.Client;

namespace Quorvel.Tests;

[Collection(ClientTrees.Name)]
public sealed class xDebugTests
{
    [Theory]
    [InlineData(false, false)]
    [InlineData(true, false)]
    [InlineData(false, true)]
    public void Each_switch_lets_its_own_lines_through(bool game, bool link)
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
        Assert.Equal(game || link ? 1 : 0, log.Errors.Count(line => line == failure.ToString()));
    }
}
