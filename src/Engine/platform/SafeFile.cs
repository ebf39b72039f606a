namespace Quorvel.Engine;

/// <summary>Replaces files so that a crash at any moment leaves the old content or the new, never a mixture.</summary>
public static class SafeFile
{
    private const string Unfinished = ".unfinished";

    /// <summary>Writes a new file, flushes it to the disk and puts it in the old one's place.</summary>
    public static void Write(string path, ReadOnlySpan<byte> content)
    {
        var temp = $"{path}.{Guid.NewGuid():N}{Unfinished}";
        try
        {
            using (var file = new FileStream(temp, FileMode.CreateNew, FileAccess.Write, FileShare.None, 0))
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

    /// <summary>Removes what interrupted writes left in the folder. To be called before anything writes there.</summary>
    public static void CleanUp(string folder)
    {
        foreach (var file in Directory.EnumerateFiles(folder, "*" + Unfinished)) File.Delete(file);
    }
}
