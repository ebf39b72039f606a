/*
 * Checks the reading and writing of files by FileIO, for text as well as for bytes, and its MD5
 * checksums. The text methods take names relative to the static persistentPath, which the
 * constructor points to a new folder before each test, while the binary methods get full paths.
 */
using System.Text;
using Quorvel.Client;

namespace Quorvel.Tests;

[Collection(ClientTrees.Name)]
public sealed class FileIOTests : IDisposable
{
    private readonly TemporaryFolder folder = new();

    public FileIOTests() => FileIO.persistentPath = folder.Path;

    public void Dispose() => folder.Dispose();

    [Fact]
    public void Byte_order_marks_are_neither_written_nor_read_and_each_text_ends_with_a_line_feed()
    {
        FileIO.writeStringToFile("城abc", "a.txt");

        Assert.Equal(Encoding.UTF8.GetBytes("城abc\n"), FileIO.readBinaryFromFile(Path.Combine(folder.Path, "a.txt")));
        Assert.Equal("城abc\n", FileIO.readFromFile("a.txt"));
        // Encoding.UTF8 makes File.WriteAllText put a byte order mark in front, which the reader
        // has to drop.
        File.WriteAllText(Path.Combine(folder.Path, "marked.txt"), "x", Encoding.UTF8);
        Assert.Equal("x", FileIO.readFromFile("marked.txt"));
    }

    [Fact]
    public void A_failed_write_leaves_no_half_written_file()
    {
        // A folder that isn't empty can't be replaced by a file, so both writes fail.
        Directory.CreateDirectory(Path.Combine(folder.Path, "taken", "inner"));

        FileIO.writeStringToFile("x", "taken");
        // The binary method passes the failure on to its caller, whereas the text method above
        // returns normally.
        Assert.ThrowsAny<Exception>(() => FileIO.writeBinaryToFile([1], Path.Combine(folder.Path, "taken")));

        Assert.Equal("", FileIO.readFromFile("taken"));
        Assert.Equal("", FileIO.readFromFile("missing"));
        Assert.Empty(Directory.GetFiles(folder.Path));
    }

    [Fact]
    public void Large_files_are_read_completely()
    {
        // 12,305 bytes, which is no multiple of 4096, so a reader that works in blocks also meets
        // an incomplete last one.
        var bytes = new byte[4096 * 3 + 17];
        new Random(5).NextBytes(bytes);
        var path = Path.Combine(folder.Path, "large.bytes");

        FileIO.writeBinaryToFile(bytes, path);

        Assert.Equal(bytes, FileIO.readBinaryFromFile(path));
    }

    [Fact]
    public void Checksums_are_written_in_lower_case_hexadecimal()
    {
        Assert.Equal("d41d8cd98f00b204e9800998ecf8427e", FileIO.getMD5(""));
        Assert.Equal("900150983cd24fb0d6963f7d28e17f72", FileIO.getMD5("abc"u8.ToArray()));
    }
}
