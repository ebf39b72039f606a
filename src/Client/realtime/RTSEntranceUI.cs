using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>The entrance to the battle maps. It holds the list of arenas as the server has told it.</summary>
public class RTSEntranceUI : GameBehaviour
{
    /// <summary>The open arenas; those that are about to begin, each with its time; and those that the player is in.</summary>
    public XSONObject arenaList = XSONObject.arr, countdownArenas = XSONObject.obj, playerArenas = XSONObject.obj;

    /// <summary>Friends agree on a war before this list.</summary>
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

    /// <summary>The list has come anew.</summary>
    public virtual void refresh()
    {
        if (list.Object.ActiveInScene) list.OnEnabled();
    }
}
