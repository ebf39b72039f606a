using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>The player's chests, the free places, and how he can get more of both.</summary>
public class CtlKingChestUI : GameBehaviour
{
    [Scene("slotList")] public List<CtlKingChestSlot> slotItemList;

    public int unlockedSlotCount;

    /// <summary>The palace and VIP levels that unlock more places, and the kinds of chests that the player can still get today.</summary>
    public XSONObject slotUnlockConditions, chestAddConditions;

    /// <summary>Whether one of the chests is open, with its contents still inside.</summary>
    public bool anyOpen;

    private int shown;

    public override void OnEnabled() => updateUI();

    /// <summary>A chest may arrive or open while the player is looking.</summary>
    public override void OnFrame()
    {
        if (state != shown) updateUI();
    }

    /// <summary>Each free place shows a kind of chest that the player can still get today, and each locked place shows a level that unlocks it.</summary>
    public virtual void updateUI()
    {
        shown = state;
        u.ctlNoticeSystem.isChestReadyToOpen = u.ctlNoticeSystem.newChestAdded = false;
        unlockedSlotCount = i.getChestUnlockCount();
        (slotUnlockConditions, chestAddConditions) = (i.getChestSlotUnlockConditions(), getSources());
        var (occupied, source) = (i.getOccupiedChestCount(), 0);
        anyOpen = Enumerable.Range(0, occupied).Any(i.isChestReadyToActivate);
        if (i.allowDebug) xDebug.Log($"chests {unlockedSlotCount} {occupied} {slotUnlockConditions.ToLogString()} {chestAddConditions.ToLogString()}");
        for (var slot = 0; slot < slotItemList.Count; slot++)
        {
            var cell = slotItemList[slot];
            (cell.slotIndex, cell.ctlKingChestUI) = (slot, this);
            cell.unlocked = slot < unlockedSlotCount;
            cell.occupied = cell.unlocked && slot < occupied;
            cell.addConditionIndex = cell.unlocked && !cell.occupied && source < chestAddConditions.Count ? source++ : -1;
            cell.unlockIndex = slot - unlockedSlotCount;
            cell.updateUI();
        }
    }

    /// <summary>
    /// The kinds of chests to show. The one for sharing a picture comes first, because it needs no battle. It is left out if the player can't earn it now.
    /// </summary>
    private XSONObject getSources()
    {
        var sources = i.getChestAddConditions().list;
        var offered = unlockedSlotCount > i.getOccupiedChestCount() && sources.Any(isShare) && i.nextShareAvailable();
        return new XSONObject([.. sources.Where(source => offered && isShare(source)), .. sources.Where(static source => !isShare(source))]);

        static bool isShare(XSONObject source) => source.Text("unlockType") == "share";
    }

    /// <summary>A number that changes whenever the places have something new to show. The countdown doesn't change it.</summary>
    private int state
    {
        get
        {
            var chest = i.chests;
            var state = HashCode.Combine(
                i.d.db.Long("playerInfo", "nextShareNotice"), chest.Int("unlockedSlot"), i.getOccupiedChestCount(), chest.Flag("openingChest"),
                chest.Long("nextChestReset"), i.getVIPLevel());
            for (var slot = 0; slot < i.getOccupiedChestCount(); slot++) state = HashCode.Combine(state, i.isChestReadyToActivate(slot));
            return state;
        }
    }
}
