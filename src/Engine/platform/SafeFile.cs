using System.Runtime.InteropServices;
using Microsoft.Win32.SafeHandles;

namespace Quorvel.Engine;

/// <summary>
/// Replaces files so that a crash or a power loss at any moment leaves the old content or the new, never a mixture. Only their owner can read them.
/// </summary>
public static class SafeFile
{
    private const string Unfinished = ".unfinished";

    private static FileStreamOptions OwnerOnly
    {
        get
        {
            var options = new FileStreamOptions { Mode = FileMode.CreateNew, Access = FileAccess.Write, BufferSize = 0 };
            if (!OperatingSystem.IsWindows()) options.UnixCreateMode = UnixFileMode.UserRead | UnixFileMode.UserWrite;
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
            File.Move(temp, path, overwrite: true);
            FlushFolder(Path.GetDirectoryName(Path.GetFullPath(path))!);
        }
        catch
        {
            File.Delete(temp);
            throw;
        }
    }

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

    /// <summary>A folder keeps its files' names: until they are on the disk, the old file may come back.</summary>
    private static void FlushFolder(string folder)
    {
        if (OperatingSystem.IsWindows()) return;
        using var handle = new SafeFileHandle(OpenToRead(folder, 0), ownsHandle: true);
        // Some places, such as a network's, offer no more than this.
        if (!handle.IsInvalid) RandomAccess.FlushToDisk(handle);
    }

    [DllImport("libc", EntryPoint = "open")]
    private static extern int OpenToRead([MarshalAs(UnmanagedType.LPUTF8Str)] string path, int flags);
}
