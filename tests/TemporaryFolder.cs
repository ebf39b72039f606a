namespace Quorvel.Tests;

/// <summary>A folder of the test's own, removed with everything in it and with the key that a game keeps next to it.</summary>
public sealed class TemporaryFolder : IDisposable
{
    private const string Memory = "/dev/shm";

    /// <summary>
    /// On Linux, keeps the folders in memory, so that no test waits for the disk. Where there is too little room for that, as in many containers, they stay
    /// on the disk.
    /// </summary>
    static TemporaryFolder()
    {
        if (Directory.Exists(Memory) && new DriveInfo(Memory).AvailableFreeSpace > 4L << 30) Environment.SetEnvironmentVariable("TMPDIR", Memory);
    }

    public string Path { get; } = Directory.CreateTempSubdirectory("quorvel-").FullName;

    public void Write(string name, string content)
    {
        var file = System.IO.Path.Combine(Path, name);
        Directory.CreateDirectory(System.IO.Path.GetDirectoryName(file));
        File.WriteAllText(file, content);
    }

    public string Read(string name) => File.ReadAllText(System.IO.Path.Combine(Path, name));

    public void Dispose()
    {
        Directory.Delete(Path, recursive: true);
        File.Delete(Path + ".key");
    }
}
