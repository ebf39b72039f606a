using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>The parts of the screen that announce something new.</summary>
public partial class UIEngine
{
    // Banners, and previews of messages in the world's chat.
    [Scene] public SceneObject bcToaster, chatToaster;
    [Scene("bcToaster/bcToasterContainer")] public SceneObject bcToasterContainer;
    [Scene("bcToaster/bcToasterText")] public SceneObject bcToasterText;
    [Scene("chatToaster/chatToasterNation")] public SceneObject chatToasterNation;
    [Scene("chatToaster/chatToasterPlayer")] public SceneObject chatToasterPlayer;
    [Scene("chatToaster/chatToasterContent")] public SceneObject chatToasterContent;

    // Short help texts.
    [Scene] public SceneObject helpToaster;
    [Scene("helpToaster/helpToasterContainer")] public SceneObject helpToasterContainer;
    [Scene("helpToaster/helpToasterText")] public SceneObject helpToasterText;

    [Scene("Root")] public CtlNoticeSystem ctlNoticeSystem;
    [Scene("chatUI")] public CtlChatUI ctlChatUI;
}
