using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>The council's screens.</summary>
public partial class UIEngine
{
    [Scene(Optional = true)] public SceneObject councilUI;
}
