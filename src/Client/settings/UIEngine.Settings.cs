/*
 * Holds the scene objects through which other code opens these screens and reaches their scripts;
 * feedbackCallback, for example, uses ctlFeedbackUI.
 */
using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>The screens for settings, feedback and translations.</summary>
public partial class UIEngine
{
    [Scene("popups/guideUI")] public SceneObject guideUI;
    [Scene] public SceneObject ProtraitMask, fpsUI, translationUI;
    [Scene("translationUI")] public CtlTranslationUI ctlTranslationUI;
    [Scene("popups/guideUI/feedbackPage")] public CtlFeedbackUI ctlFeedbackUI;
}
