using System.Formats.Tar;
using System.IO.Compression;
using Quorvel.Archive;

namespace Quorvel.Tests;

public sealed class ProgramArchiveTests
{
    /// <summary>The archive must mark the program as executable even if the packed file has no such mark, as on Windows and in this test.</summary>
    [Fact]
    public void An_unpacked_program_can_be_started()
    {
        using var folder = new TemporaryFolder();
        folder.Write("Quorvel", "the game");
        var archive = Path.Combine(folder.Path, "game.tar.gz");
        ProgramArchive.WriteTar(Path.Combine(folder.Path, "Quorvel"), "whose work it is", archive);

        using var tar = new TarReader(new GZipStream(File.OpenRead(archive), CompressionMode.Decompress));
        var program = tar.GetNextEntry();
        Assert.Equal(("Quorvel", "755"), (program.Name, Convert.ToString((int)program.Mode, 8)));
        Assert.Equal("the game", new StreamReader(program.DataStream).ReadToEnd());
        var notice = tar.GetNextEntry();
        Assert.Equal(("NOTICE.txt", "644"), (notice.Name, Convert.ToString((int)notice.Mode, 8)));
        Assert.Equal("whose work it is", new StreamReader(notice.DataStream).ReadToEnd());
        Assert.Null(tar.GetNextEntry());
    }
}
