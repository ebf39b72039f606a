using System.Formats.Tar;
using System.IO.Compression;

namespace Quorvel.Archive;

/// <summary>An archive that holds one program, ready to be started.</summary>
public static class ProgramArchive
{
    private const UnixFileMode AllRead = UnixFileMode.UserRead | UnixFileMode.GroupRead | UnixFileMode.OtherRead;
    private const UnixFileMode AllStart = UnixFileMode.UserExecute | UnixFileMode.GroupExecute | UnixFileMode.OtherExecute;

    public static void WriteZip(string program, string archive)
    {
        using var zip = new ZipArchive(File.Create(archive), ZipArchiveMode.Create);
        zip.CreateEntryFromFile(program, Path.GetFileName(program));
    }

    /// <summary>On Linux and macOS the program is executable, even when it was packed on Windows, which has no such permission.</summary>
    public static void WriteTar(string program, string archive)
    {
        using var content = File.OpenRead(program);
        using var tar = new TarWriter(new GZipStream(File.Create(archive), CompressionLevel.Optimal));
        tar.WriteEntry(new PaxTarEntry(TarEntryType.RegularFile, Path.GetFileName(program)) { Mode = AllRead | AllStart | UnixFileMode.UserWrite, DataStream = content });
    }
}
