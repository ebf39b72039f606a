namespace Quorvel.Tests;

/// <summary>A folder that belongs to one test. It is removed afterwards, together with the key file that a game keeps next to it.</summary>
public sealed class TemporaryFolder : IDisposable
{
    private const string Memory = "/dev/shm";

    /// <summary>
    /// On Linux, keeps the folders in memory, so that no test waits for the disk. If too little memory is available for files, as in many containers,
    /// the folders stay on the disk.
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
