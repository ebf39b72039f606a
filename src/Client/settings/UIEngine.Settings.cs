using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>The settings, and what players are asked about the game.</summary>
public partial class UIEngine
{
    [Scene("popups/guideUI")] public SceneObject guideUI;
    [Scene] public SceneObject ProtraitMask, fpsUI, translationUI;
    [Scene("translationUI")] public CtlTranslationUI ctlTranslationUI;
    [Scene("popups/guideUI/feedbackPage")] public CtlFeedbackUI ctlFeedbackUI;
}
