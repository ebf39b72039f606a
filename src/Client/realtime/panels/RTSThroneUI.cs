using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>
/// The thrones of the world and of the player's nation. The last war on the battle map decided who holds them, and the holders' bonuses apply on that map.
/// </summary>
public class RTSThroneUI : GameBehaviour
{
    [Scene("menuList")] public List<ThroneMenuItem> menuItemList;
    [Scene] public List<RTSPosition> positionList;

    /// <summary>The chosen throne: "World", or a nation.</summary>
    public string targetKey = "World";

    /// <summary>The players who hold the chosen throne's positions, with the position as the key. Null until the server has sent them.</summary>
    internal XSONObject holders => i.thrones[targetKey];

    private XSONObject shown;

    public virtual void initVars() => fillMenuList();

    public override void OnEnabled()
    {
        shown = i.thrones;
        initVars();
        var positions = i.d.db.At("gameSettings", "RTSPositions") ?? XSONObject.obj;
        for (var at = 0; at < positionList.Count; at++)
        {
            positionList[at].Object.Active = at < positions.Count;
            if (at >= positions.Count) continue;
            positionList[at].positionKey = positions.keys[at];
            positionList[at].updateUI();
        }
    }

    /// <summary>Updates the holders: a war may end while the player is looking, and then the thrones go to others.</summary>
    public override void OnFrame()
    {
        i.renewArenas();
        if (shown == i.thrones) return;
        OnEnabled();
        Object.GetInChildren<RTSSelfPositionUI>().updateUI();
    }

    public virtual void fillMenuList()
    {
        foreach (var item in menuItemList) item.updateUI();
    }

    public virtual void chooseThrone(string key)
    {
        if (key == targetKey) return;
        targetKey = key;
        foreach (var item in menuItemList) item.changeStatus();
        foreach (var position in positionList) position.refreshUI();
    }
}

/// <summary>A position at a throne, such as "emperor": its title, its bonuses, and who holds it.</summary>
public class RTSPosition : GameBehaviour
{
    /// <summary>The position's key in the settings.</summary>
    public string positionKey;

    [Scene] public Panel card;
    [Scene] public Image sign;
    [Scene("title")] public Text titleText;
    [Scene("desc")] public Text descText;
    [Scene("playerName")] public Text playerNameText;
    [Scene("nationIcon")] public Image nationIconImage;
    [Scene("broIcon")] public Image broIconImage;
    [Scene("broName")] public Text broNameText;

    /// <summary>The part that shows the holder, and the part that is shown if there is none.</summary>
    [Scene] public SceneObject contentUI, free;

    private RTSThroneUI throneCtl => field ??= Object.GetInParents<RTSThroneUI>();

    public virtual void updateUI()
    {
        titleText.Value = u.getRTSPositionTitle(positionKey);
        sign.Sprite = Stage.Sprites.Find(positionKey + "Title") ?? u.getSprite("btnKing");
        descText.Value = u.getRTSPositionDesc(positionKey);
        descText.Instead = u.drawnRTSPositionDesc(positionKey);
        refreshUI();
    }

    /// <summary>Shows the position's holder. Called when a different throne is chosen or the holder has changed.</summary>
    public virtual void refreshUI()
    {
        var holder = throneCtl.holders.At(positionKey ?? "");
        (contentUI.Active, free.Active) = (holder is not null, holder is null);
        card.ShowReady(holder is not null && holder.Text("username") == u.getPlayerName());
        if (holder is null) return;
        playerNameText.Value = holder.Text("username");
        nationIconImage.Sprite = u.getSprite(holder.Text("nation"));
        var brotherhood = holder.At("brotherhood");
        broIconImage.Object.Active = broNameText.Object.Active = brotherhood is not null;
        if (brotherhood is not null) (broIconImage.Sprite, broNameText.Value) = (u.getSprite(brotherhood.Text("brotherhoodIcon")), brotherhood.Text("brotherhoodName"));
    }
}
