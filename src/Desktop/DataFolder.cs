namespace Quorvel.Desktop;

public static class DataFolder
{
    /// <summary>The system's error code for a file that another program has locked.</summary>
    private static readonly int Taken = OperatingSystem.IsWindows() ? unchecked((int)0x80070020) : OperatingSystem.IsMacOS() ? 35 : 11;

    private const int LeastRoom = 1 << 20;

    /// <summary>The chosen folder or the system's usual place for a program's files. The folder may not exist yet.</summary>
    public static string Find(string? chosen) => Path.GetFullPath(string.IsNullOrEmpty(chosen) ? Usual() : chosen);

    /// <summary>Locks the folder for this run of the program until the result is disposed of. Null if another run has locked it already.</summary>
    public static FileStream? Claim(string folder)
    {
        try
        {
            return new FileStream(Path.Combine(folder, "running"), FileMode.OpenOrCreate, FileAccess.ReadWrite, FileShare.None);
        }
        catch (IOException failure) when (failure.HResult == Taken)
        {
            return null;
        }
    }

    /// <summary>
    /// Throws an exception if the folder has no room for what a game has to store. Otherwise, the game would open without the player's city, because its server
    /// refuses players while the disk is full.
    /// </summary>
    public static void ExpectRoom(string folder)
    {
        using var file = new FileStream(Path.Combine(folder, "room"), FileMode.Create, FileAccess.Write, FileShare.None, bufferSize: 0, FileOptions.DeleteOnClose);
        file.Write(new byte[LeastRoom]);
    }

    private static string Usual()
    {
        // XDG_DATA_HOME or ~/.local/share on Linux, AppData on Windows, Library/Application Support on a Mac.
        var place = OperatingSystem.IsWindows() ? Environment.SpecialFolder.ApplicationData : Environment.SpecialFolder.LocalApplicationData;
        var parent = Environment.GetFolderPath(place, Environment.SpecialFolderOption.DoNotVerify);
        if (parent.Length == 0) parent = Path.Combine(Path.GetTempPath(), Environment.UserName);
        return Path.Combine(parent, OperatingSystem.IsLinux() ? "quorvel" : "Quorvel");
    }
}
