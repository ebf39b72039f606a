using System.Formats.Tar;
using System.IO.Compression;
using System.Text;

namespace Quorvel.Archive;

/// <summary>Packs a program that is ready to start, and the notice with its credits and licenses.</summary>
public static class ProgramArchive
{
    private const UnixFileMode AllRead = UnixFileMode.UserRead | UnixFileMode.GroupRead | UnixFileMode.OtherRead;
    private const UnixFileMode AllStart = UnixFileMode.UserExecute | UnixFileMode.GroupExecute | UnixFileMode.OtherExecute;

    public static void WriteZip(string program, string notice, string archive)
    {
        using var zip = new ZipArchive(File.Create(archive), ZipArchiveMode.Create);
        zip.CreateEntryFromFile(program, Path.GetFileName(program));
        using var text = new StreamWriter(zip.CreateEntry(Notice.Name).Open());
        text.Write(notice);
    }

    /// <summary>
    /// Writes an archive for Linux or macOS. The program is marked as executable there, even if it is packed
    /// on Windows, where files have no such permission.
    /// </summary>
    public static void WriteTar(string program, string notice, string archive)
    {
        using var content = File.OpenRead(program);
        using var tar = new TarWriter(new GZipStream(File.Create(archive), CompressionLevel.Optimal));
        tar.WriteEntry(new PaxTarEntry(TarEntryType.RegularFile, Path.GetFileName(program)) { Mode = AllRead | AllStart | UnixFileMode.UserWrite, DataStream = content });
        tar.WriteEntry(new PaxTarEntry(TarEntryType.RegularFile, Notice.Name) { Mode = AllRead | UnixFileMode.UserWrite, DataStream = new MemoryStream(Encoding.UTF8.GetBytes(notice)) });
    }
}
