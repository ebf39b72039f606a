using System.Diagnostics;
using System.Runtime.InteropServices;
using Microsoft.Win32.SafeHandles;

namespace Quorvel.Engine;

/// <summary>
/// Replaces files so that a crash or a power loss at any moment leaves the old content or the new, never a mixture. Only their owner can read them.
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

    /// <summary>Writes a new file and puts it in the old one's place. When this returns, it is there for good.</summary>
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

    /// <summary>For a file that another library has made: from now on only its owner can read it. Some disks know no owners.</summary>
    public static void HideFromOthers(string path)
    {
        if (OperatingSystem.IsWindows() || File.GetUnixFileMode(path) == OwnersAccess) return;
        try
        {
            File.SetUnixFileMode(path, OwnersAccess);
        }
        catch (UnauthorizedAccessException)
        {
        }
    }

    /// <summary>Moves a file to a path, in place of the file that may be there.</summary>
    public static void Replace(string from, string to) => Patiently(() => File.Move(from, to, overwrite: true));

    public static byte[] Read(string path) => Patiently(() => File.ReadAllBytes(path));

    /// <summary>
    /// On Windows, whoever has a file open can keep others from it. Virus scanners and backups soon let go: the work is tried again for two seconds.
    /// </summary>
    public static T Patiently<T>(Func<T> work)
    {
        for (var since = Stopwatch.StartNew(); ; Thread.Sleep(20))
        {
            try
            {
                return work();
            }
            catch (Exception failure) when (IsTaken(failure) && since.Elapsed < Patience)
            {
            }
        }
    }

    public static void Patiently(Action work) => Patiently(() =>
    {
        work();
        return true;
    });

    /// <summary>True when another program has the file open, or a part of it locked; for a file that is to be replaced, Windows says that access is denied.</summary>
    private static bool IsTaken(Exception failure) =>
        OperatingSystem.IsWindows() && (failure is UnauthorizedAccessException || (uint)failure.HResult is 0x80070020 or 0x80070021);

    /// <summary>Removes what interrupted writes left in the folder an hour ago or earlier.</summary>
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

    /// <summary>The names of files belong to their folder: until it is on the disk, too, the old file may come back.</summary>
    private static void FlushFolder(string folder)
    {
        if (OperatingSystem.IsWindows()) return;
        using var handle = new SafeFileHandle(OpenToRead(folder, 0), ownsHandle: true);
        // Some places, such as network drives, don't offer this.
        if (!handle.IsInvalid) RandomAccess.FlushToDisk(handle);
    }

    [DllImport("libc", EntryPoint = "open")]
    private static extern int OpenToRead([MarshalAs(UnmanagedType.LPUTF8Str)] string path, int flags);
}
