namespace Quorvel.Client;

/// <summary>What a phone offers for installing a new version of this program.</summary>
public interface IPackageInstaller
{
    /// <summary>The API level of the phone's system.</summary>
    int Level { get; }

    /// <summary>Whether the file is a complete package with this program's name, signed by its makers.</summary>
    bool IsOurs(string file);

    /// <summary>Opens the file with the system's installer, which reads it through this program's file provider.</summary>
    void InstallProvided(string file);

    /// <summary>Gives the system's installer the path of the file.</summary>
    void InstallPlain(string file);
}
