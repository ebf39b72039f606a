using System.Diagnostics;
using System.Runtime.InteropServices;
using Microsoft.Win32.SafeHandles;

namespace Quorvel.Engine;

/// <summary>
/// Replaces files safely: after a crash or a power loss, a file has either its old or its new content,
/// never a mixture. On Linux and macOS, only the file's owner can read it.
/// </summary>
public static class SafeFile
{
    private const string Unfinished = ".unfinished";

    private static readonly TimeSpan Patience = TimeSpan.FromSeconds(2);

    private const UnixFileMode OwnersAccess = UnixFileMode.UserRead | UnixFileMode.UserWrite;

    private static FileStreamOptions OwnerOnly
    {
        get
        {
            var options = new FileStreamOptions { Mode = FileMode.CreateNew, Access = FileAccess.Write, BufferSize = 0 };
            if (!OperatingSystem.IsWindows()) options.UnixCreateMode = OwnersAccess;
            return options;
        }
    }

    /// <summary>Writes a new file and replaces the old one with it. When this returns, the new file is safely on the disk.</summary>
    public static void Write(string path, ReadOnlySpan<byte> content)
    {
        var temp = $"{path}.{Guid.NewGuid():N}{Unfinished}";
        try
        {
            using (var file = new FileStream(temp, OwnerOnly))
            {
                file.Write(content);
                file.Flush(flushToDisk: true);
            }
            Replace(temp, path);
            FlushFolder(Path.GetDirectoryName(Path.GetFullPath(path))!);
        }
        catch
        {
            File.Delete(temp);
            throw;
        }
    }

    /// <summary>Lets only the owner read a file. Needed for files that a library has created. Has no effect on disks whose files have no owners.</summary>
    public static void HideFromOthers(string path)
    {
        if (OperatingSystem.IsWindows() || File.GetUnixFileMode(path) == OwnersAccess) return;
        try
        {
            File.SetUnixFileMode(path, OwnersAccess);
        }
        catch (Exception failure) when (failure is IOException or UnauthorizedAccessException)
        {
        }
    }

    /// <summary>Moves a file to a path, and replaces any file that is already there.</summary>
    public static void Replace(string from, string to) => Patiently(() => File.Move(from, to, overwrite: true));

    public static byte[] Read(string path) => Patiently(() => File.ReadAllBytes(path));

    /// <summary>
    /// Does some work on a file. On Windows, this can fail while another program has the file open. Virus scanners and backup
    /// programs soon close it again, so failed work is repeated for up to two seconds.
    /// </summary>
    public static T Patiently<T>(Func<T> work)
    {
        for (var since = Stopwatch.StartNew(); ; Thread.Sleep(20))
        {
            try
            {
                return work();
            }
            catch (Exception failure) when (OperatingSystem.IsWindows() && IsLocked(failure) && since.Elapsed < Patience)
            {
            }
        }
    }

    public static void Patiently(Action work) => Patiently(() =>
    {
        work();
        return true;
    });

    /// <summary>
    /// Whether work on a file failed only because another program has the file open, or because the player has no right to it. Its content is intact then. If an
    /// open file is to be replaced, Windows reports this as "access denied", too.
    /// </summary>
    public static bool IsLocked(Exception failure) => failure is UnauthorizedAccessException || (uint)failure.HResult is 0x80070020 or 0x80070021 or 11 or 35;

    /// <summary>Removes the unfinished files of interrupted writes. Files younger than an hour stay, because they may still be in use.</summary>
    public static void CleanUp(string folder)
    {
        foreach (var file in new DirectoryInfo(folder).EnumerateFiles("*" + Unfinished))
        {
            if (DateTime.UtcNow - file.LastWriteTimeUtc < TimeSpan.FromHours(1)) continue;
            try
            {
                file.Delete();
            }
            catch (Exception failure) when (failure is IOException or UnauthorizedAccessException)
            {
                Log.Error("A left-over file can't be removed", failure);
            }
        }
    }

    /// <summary>
    /// Writes the folder itself to the disk. The file names are stored in it, so until then the old file could come back after a power loss.
    /// </summary>
    private static void FlushFolder(string folder)
    {
        if (OperatingSystem.IsWindows()) return;
        using var handle = new SafeFileHandle(OpenToRead(folder, 0), ownsHandle: true);
        // Some disks, such as network drives, don't support this.
        if (!handle.IsInvalid) RandomAccess.FlushToDisk(handle);
    }

    [DllImport("libc", EntryPoint = "open")]
    private static extern int OpenToRead([MarshalAs(UnmanagedType.LPUTF8Str)] string path, int flags);
}
