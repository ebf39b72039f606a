using Quorvel.Engine;

namespace Quorvel.Client;

public partial class UIEngine
{
    /// <summary>The screen that tells players what is new in a version. All three fields hold the same one.</summary>
    [Scene("upgradeNotice")] public SceneObject CNUpgradeNotice, ENUpgradeNotice, TWUpgradeNotice;
}
