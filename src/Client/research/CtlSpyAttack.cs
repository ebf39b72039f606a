using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>Shown before the spies leave: how long their march takes, and what spies usually find.</summary>
public class CtlSpyAttack : LiveView
{
    [Scene("infoTitle")] public Text infoTitleText;
    [Scene("btnAttackTitle")] public Text btnAttackTitleText;
    [Scene] public Image spyIcon;
    [Scene] public Text spies, marchTime;
    [Scene] public ResourceCell lootMoney, lootCivRes, lootTimeSand, lootGem;
    [Scene] public StoreHint storeHint;

    public override void updateUI()
    {
        if (u.spyHouse is not { } house) return;
        spyIcon.Sprite = u.getSpyImage();
        spies.Value = u.getNumberText(house.getCurrentSpyNumber());
        marchTime.Value = u.getReadableCountdownText(house.getMarchSeconds() * 1000);
        // Loot that doesn't fit into a store waits in the spy house. The hint says how much that store can hold.
        var (loot, tight) = (SpyLoot.Usual(i, house.getMarchValue()), "");
        show(lootGem, loot.Gems);
        show(lootTimeSand, loot.TimeSand);
        show(lootCivRes, loot.CivilizationRes);
        show(lootMoney, loot.Money);
        storeHint.Show(tight, tellsFull: true);

        void show(ResourceCell cell, long amount)
        {
            cell.Show(amount);
            if (new StoreRoom(i, cell.resource).Lost(amount) > 0) tight = cell.resource;
        }
    }
}

/// <summary>Sends all spies.</summary>
public class BtnDoMarchSpy : GameBehaviour, IPointerDown
{
    public override void OnFrame() => Object.Allow(u.spyHouse?.canMarch() == true);

    public virtual void OnPointerDown(PointerEvent pointer)
    {
        var sent = u.spyHouse?.march() == true;
        u.unsetPopupUI();
        u.toast(i.lng.getText(sent ? "SpiesSent" : "SpiesCantSend"), sent ? "green" : "red");
        if (sent) u.ctlAudio?.selGate();
    }
}

/// <summary>The spy house's button that opens the screen for a march, or says why the spies can't leave now.</summary>
public class BtnBuildingSpyMarch : GameBehaviour, IPointerDown
{
    public override void OnEnabled() => OnFrame();

    public override void OnFrame() => Get<Image>().Color = u.spyHouse?.canMarch() == true ? Pressable.Available : Pressable.Unavailable;

    public virtual void OnPointerDown(PointerEvent pointer) => u.startSpyMarch();
}
