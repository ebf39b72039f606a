namespace Quorvel.Client;

/// <summary>What a phone offers to whoever brings it a new version of this program.</summary>
public interface IPackageInstaller
{
    /// <summary>The level of the phone's system.</summary>
    int Level { get; }

    /// <summary>The file is a whole package with this program's name, signed by its makers.</summary>
    bool IsOurs(string file);

    /// <summary>Shows the installer the file through the program's own provider of files.</summary>
    void InstallProvided(string file);

    /// <summary>Tells the system's installer where the file lies.</summary>
    void InstallPlain(string file);
}
