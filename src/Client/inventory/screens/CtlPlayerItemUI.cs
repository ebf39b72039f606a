using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>What the player has bought or been given for use: boosters, boxes and shadow cards.</summary>
public class CtlPlayerItemUI : GameBehaviour
{
    [Scene("playerItemList")] public List<CtlPlayerItem> playerItemItemList;

    /// <summary>Shown when there is nothing.</summary>
    [Scene] public SceneObject shopCover;

    public override void OnEnabled()
    {
        // It takes the whole width.
        (u.ctlInventoryUI.operateUI.Active, u.ctlInventoryUI.hint.Active) = (false, false);
        fillItemList();
    }

    public virtual void fillItemList()
    {
        var items = i.d.db["playerInfo"]["items"];
        for (var row = 0; row < playerItemItemList.Count; row++)
        {
            var item = playerItemItemList[row];
            var held = row < items.Count && items[row].Int() >= 1;
            if (held)
            {
                item.itemID = items.keys[row];
                item.updateUI();
            }
            item.Object.Active = held;
        }
        shopCover.Active = !playerItemItemList.Exists(item => item.Object.Active);
    }
}
