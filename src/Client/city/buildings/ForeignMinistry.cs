using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>The city's door to its brotherhood.</summary>
public partial class ForeignMinistry : Building
{
    protected override bool countsHighest => false;
}
