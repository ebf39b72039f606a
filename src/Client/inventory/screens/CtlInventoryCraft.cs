/*
 * Shows the two scrolls, the money and the time sand that the chosen recipe needs, and enables the
 * craft button when CraftTerms reports its terms as met. OnFrame redraws when the server clock
 * enters a new second, or on the next frame after refresh. CtlInventoryOperate calls refresh
 * whenever the player's choice changes.
 */
using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>What it costs to join two scrolls into the compound scroll of the chosen recipe.</summary>
public class CtlInventoryCraft : GameBehaviour
{
    public string itemType = "", itemIndex = "";
    public bool needUpdate;

    [Scene] public SceneObject craftButton;
    [Scene("craftCom1")] public ScrollPrice com1;
    [Scene("craftCom2")] public ScrollPrice com2;
    [Scene("craftRes")] public ScrollPrice money;
    [Scene("craftTimeSand")] public ScrollPrice timeSand;

    private long second;

    public override void OnEnabled()
    {
        needUpdate = true;
        OnFrame();
    }

    public virtual void refresh() => needUpdate = true;

    public override void OnFrame()
    {
        // Whole seconds are compared: from 5000 to 5999 ms the value stays 5, and 6000 ms triggers
        // a redraw.
        if (!needUpdate && second == i.d.serverTime / 1000) return;
        second = i.d.serverTime / 1000;
        updateUI();
        needUpdate = false;
    }

    public virtual void updateUI()
    {
        var screen = u.ctlInventoryUI;
        // Recipes exist only in the player's own inventory (mode 0). For anything else, the fields
        // and rows keep their last contents.
        if (screen.activeItemType != "recipe" || screen.mode != 0) return;
        (itemType, itemIndex) = (screen.activeItemType, screen.activeItemIndex);
        var terms = new CraftTerms(i, itemIndex);
        ShowScroll(com1, terms.com1);
        ShowScroll(com2, terms.com2);
        money.ShowPrice("money", terms.money);
        timeSand.ShowPrice("timeSand", terms.timeSand);
        craftButton.Allow(terms.met);
    }

    private void ShowScroll(ScrollPrice row, string id) =>
        row.Show(u.getInventoryItemSprite("scroll", id), i.lng.getText(id + "Name"), u.getInventoryItemCountNr("scroll", id, 1), 1);
}
