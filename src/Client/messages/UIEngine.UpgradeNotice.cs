using Quorvel.Engine;

namespace Quorvel.Client;

public partial class UIEngine
{
    /// <summary>Tells players what is new in a version. The same screen serves all three languages.</summary>
    [Scene("upgradeNotice")] public SceneObject CNUpgradeNotice, ENUpgradeNotice, TWUpgradeNotice;
}
