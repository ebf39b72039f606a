using Quorvel.Client;
using Quorvel.Engine;

namespace Quorvel.Tests;

/// <summary>
/// Preferences, jobs, <see cref="WriteSignals"/> and the two keys that mask numbers in memory belong to the whole process. Tests
/// that play the game or use any of these must join this collection: <see cref="Worlds"/> makes sure that no other
/// test uses them at the same time. At the beginning of each test, both keys are 0 and there are no preferences.
/// </summary>
[CollectionDefinition(Name)]
public sealed class ClientTrees : IDisposable, ICollectionFixture<ClientTrees>
{
    public const string Name = "Client trees";

    /// <summary>The trait of tests that take much longer than others. They start first, so that the run doesn't have to wait for them at the end.</summary>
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
