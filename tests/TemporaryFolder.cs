namespace Quorvel.Tests;

/// <summary>A folder of the test's own, removed with everything in it and with the key that a game keeps next to it.</summary>
public sealed class TemporaryFolder : IDisposable
{
    private const string Memory = "/dev/shm";

    /// <summary>
    /// Puts the folders into memory on Linux, so that no test waits for the disk, unless there is too little room, as in many containers.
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
