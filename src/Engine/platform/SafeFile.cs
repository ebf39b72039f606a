namespace Quorvel.Engine;

/// <summary>Replaces files so that a crash at any moment leaves the old content or the new, never a mixture. Only their owner can read them.</summary>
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

    /// <summary>Writes a new file, flushes it to the disk and puts it in the old one's place.</summary>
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
}
