using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>Items that the player has bought or been given for later use: boosters, boxes and shadow cards.</summary>
public class CtlPlayerItemUI : GameBehaviour
{
    /// <summary>The rows that have been made so far. They are reused.</summary>
    public List<CtlPlayerItem> playerItemItemList = [];

    [Scene] public SceneObject playerItemList;

    /// <summary>Shown when the player has no such items.</summary>
    [Scene] public SceneObject shopCover;

    public override void OnEnabled()
    {
        // This list needs the whole width, so the panels next to it are hidden.
        (u.ctlInventoryUI.operateUI.Active, u.ctlInventoryUI.hint.Active) = (false, false);
        fillItemList();
    }

    public virtual void fillItemList()
    {
        var items = i.d.db["playerInfo"]["items"];
        string[] held = [.. items.keys.Where(item => items.Int(item) >= 1)];
        playerItemItemList.Show(playerItemList, "PlayerItem", held.Length, (row, at) =>
        {
            row.itemID = held[at];
            row.updateUI();
        });
        shopCover.Active = held.Length == 0;
    }
}
