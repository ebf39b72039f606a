using Quorvel.Client;
using Xunit;

namespace Quorvel.Tests;

/// <summary>
/// The mask of numbers and the write signals belong to the whole process. Tests that set a mask key, or look at signals, join this collection:
/// they run one after another, when no other test runs, and leave the keys at 0.
/// </summary>
[CollectionDefinition(Name, DisableParallelization = true)]
public sealed class ClientTrees : IDisposable, ICollectionFixture<ClientTrees>
{
    public const string Name = "Client trees";

    public void Dispose() => (XSONObject.memkey, XSONObject.svrkey) = (0, 0);
}
