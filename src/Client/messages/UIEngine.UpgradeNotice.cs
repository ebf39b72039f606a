using Quorvel.Engine;

namespace Quorvel.Client;

public partial class UIEngine
{
    /// <summary>What a new version tells its players. One screen serves all of these languages.</summary>
    [Scene("upgradeNotice")] public SceneObject CNUpgradeNotice, ENUpgradeNotice, TWUpgradeNotice;
}
