using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>The arena's screens, and those of expeditions.</summary>
public partial class UIEngine
{
    [Scene(Optional = true)] public SceneObject arenaUI, arenaMatchUI, expeditionUI, expeditionTrainUI;
}
