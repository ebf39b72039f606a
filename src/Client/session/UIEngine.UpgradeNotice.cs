using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>What a new version tells its players, by language.</summary>
public partial class UIEngine
{
    [Scene(Optional = true)] public SceneObject CNUpgradeNotice, ENUpgradeNotice, TWUpgradeNotice;
}
