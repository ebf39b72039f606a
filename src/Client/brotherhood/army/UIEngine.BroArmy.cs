using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>The screens of the brotherhood's army and of its bonuses.</summary>
public partial class UIEngine
{
    [Scene] public SceneObject broBarrackUI, broBuffUI, broBorrowUI;
    [Scene("broBarrackUI/broTrainUI")] public SceneObject broTrainUI;

    /// <summary>
    /// The brotherhood's inventory. The player's own inventory uses this screen, too: <see cref="BtnInventoryOpen"/> says whose goods it lists.
    /// </summary>
    [Scene("inventoryUI")] public SceneObject broInventoryUI;

    /// <summary>The name of a type of soldiers, followed by the name of the brotherhood's current unit of this type.</summary>
    internal string getBroUnitTitle(string unitType) => getUnitTypeShowName(unitType) + " - " + getBroCurrentUnitShowNameByType(unitType);

    internal int getShownBroStars(string unitType) => i.isBroUnitTypeUnlocked(unitType) ? brotherhood.Int("units", unitType, "star") : 0;

    /// <summary>Says at which level of the brotherhood's barracks a type of soldiers is unlocked.</summary>
    internal string getBroUnlockNotice(string unitType)
    {
        for (var level = 1; brotherhood.At("Barrack", "lv" + level) is { } row; level++)
            if (brotherhood.Text("Units", row.Text("unlockUnit"), "unitType") == unitType) return "<color=#D36D6DFF>" + text("UnlockBarrackNotice").Replace("[1]", level.ToString()) + "</color>";
        return "?";
    }
}
