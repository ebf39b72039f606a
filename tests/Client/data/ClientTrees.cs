using Quorvel.Client;
using Quorvel.Engine;

namespace Quorvel.Tests;

/// <summary>
/// The mask of numbers, the write signals, jobs and preferences belong to the whole process. Tests that play the game, or touch any of these, join this collection:
/// <see cref="Worlds"/> gives them a process's state for themselves. Each finds keys of 0 and no preferences.
/// </summary>
[CollectionDefinition(Name)]
public sealed class ClientTrees : IDisposable, ICollectionFixture<ClientTrees>
{
    public const string Name = "Client trees";

    /// <summary>For tests that take much longer than others: they begin first, so that nobody waits for them at the end.</summary>
    public const string Long = "long";

    private readonly TemporaryFolder folder = new();

    public ClientTrees()
    {
        (XSONObject.memkey, XSONObject.svrkey) = (0, 0);
        Preferences.Open(folder.Path);
    }

    public void Dispose()
    {
        Preferences.Save();
        folder.Dispose();
    }
}
