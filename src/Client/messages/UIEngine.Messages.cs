using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>The mailbox, and what the server announces.</summary>
public partial class UIEngine
{
    [Scene] public SceneObject messageUI, announcementUI;
    [Scene("messageUI")] public CtlMessageUI ctlMessageUI;
}
