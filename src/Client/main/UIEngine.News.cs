using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>What shows that something new has come.</summary>
public partial class UIEngine
{
    // Banners, and short looks at the world's chat.
    [Scene] public SceneObject bcToaster, chatToaster;
    [Scene("bcToaster/bcToasterContainer")] public SceneObject bcToasterContainer;
    [Scene("bcToaster/bcToasterText")] public SceneObject bcToasterText;
    [Scene("chatToaster/chatToasterNation")] public SceneObject chatToasterNation;
    [Scene("chatToaster/chatToasterPlayer")] public SceneObject chatToasterPlayer;
    [Scene("chatToaster/chatToasterContent")] public SceneObject chatToasterContent;

    // Hints along the way.
    [Scene] public SceneObject helpToaster;
    [Scene("helpToaster/helpToasterContainer")] public SceneObject helpToasterContainer;
    [Scene("helpToaster/helpToasterText")] public SceneObject helpToasterText;

    [Scene("Root")] public CtlNoticeSystem ctlNoticeSystem;
    [Scene("chatUI")] public CtlChatUI ctlChatUI;
}
