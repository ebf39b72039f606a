using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>The settings, and what players are asked about the game.</summary>
public partial class UIEngine
{
    [Scene] public SceneObject guideUI;
    [Scene(Optional = true)] public SceneObject ProtraitMask, translationUI;
    [Scene("translationUI", Optional = true)] public CtlTranslationUI ctlTranslationUI;
}
