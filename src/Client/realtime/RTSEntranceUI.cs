using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>The screen from which the player enters a war on the battle map. In the code, such a war is called an arena.</summary>
public class RTSEntranceUI : GameBehaviour
{
    /// <summary>The server's lists: the open arenas, the times at which other arenas will begin, and the arenas that the player is in.</summary>
    public XSONObject arenaList = XSONObject.arr, countdownArenas = XSONObject.obj, playerArenas = XSONObject.obj;

    /// <summary>Milliseconds between two requests for the list while it is open. It must be current, because friends use it to choose a war together.</summary>
    private const long Glance = 10_000;

    [Scene] public SceneObject joinConfirmUI;
    [Scene("joinConfirmUI")] public RTSJoinConfirmUI rtsJoinConfirmUI;
    [Scene("listTitle")] public Text listTitleText;
    [Scene("arenas")] public RTSArenaList list;

    public virtual void initVars() => listTitleText.Value = i.lng.getText("ArenaList");

    public override void OnEnabled()
    {
        initVars();
        i.forgetNextWar();
    }

    public override void OnFrame() => i.renewArenas(Glance);

    public override void OnDisabled() => joinConfirmUI.Active = false;

    /// <summary>Called when a new list has arrived.</summary>
    public virtual void refresh()
    {
        if (list.Object.ActiveInScene) list.OnEnabled();
    }
}
