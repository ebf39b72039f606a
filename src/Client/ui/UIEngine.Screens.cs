using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>The screens that the game state tells of news.</summary>
public partial class UIEngine
{
    public SceneObject expeditionUI, translationUI;

    public CtlArenaMatchUI ctlArenaMatchUI;
    public CtlArenaUI ctlArenaUI;
    public CtlRankUI ctlRankUI;
    public CtlTranslationUI ctlTranslationUI;
}
