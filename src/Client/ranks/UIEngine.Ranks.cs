using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>The lists of the best.</summary>
public partial class UIEngine
{
    [Scene(Optional = true)] public SceneObject rankUI;
    [Scene("rankUI", Optional = true)] public CtlRankUI ctlRankUI;
}
