using Quorvel.Desktop;
using Quorvel.Engine;

namespace Quorvel.Tests;

[Collection(ClientTrees.Name)]
public sealed class StartTests
{
    /// <summary>A folder in its place is as closed as a file that another program has open.</summary>
    [Fact]
    public void A_log_that_cannot_be_written_keeps_nobody_from_playing()
    {
        using var folder = new TemporaryFolder();
        using var log = new LogLines();
        Directory.CreateDirectory(Path.Combine(folder.Path, "log.txt"));
        LogFile.Open(folder.Path);
        Log.Error("heard by nobody");
    }
}
