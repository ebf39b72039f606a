using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>The screens of the war over the world's cities.</summary>
public partial class UIEngine
{
    [Scene(Optional = true)] public SceneObject worldWarUI, wwDeployUI, wwPreDeployUI;
}
