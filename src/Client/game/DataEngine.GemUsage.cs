using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>Gems pay for what would take time. A request prepares <see cref="gemUsageInfo"/> and opens the prompt, which then confirms.</summary>
public partial class DataEngine
{
    [Scene] public SceneObject gemUsageUI;

    /// <summary>Does and pays what was prepared. False when there are too few gems.</summary>
    public virtual bool doGemUsage() => false;
}
