using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>Soldiers of one type in an army. If the army has no soldiers of this type, the cell takes up no space.</summary>
public abstract class SoldierCell : GameBehaviour
{
    private const int MostStars = 5;

    public string unitType;

    /// <summary>The whole army, by type. The row that contains the cell sets this field.</summary>
    public XSONObject units;

    [Scene] public Image unitIcon;
    [Scene] public Text unitNumber;
    [Scene] public SceneObject[] stars;

    public virtual void updateUI()
    {
        var soldiers = units.At(unitType);
        var (own, phase) = (soldiers.Long("own"), soldiers.Int("unitPhase"));
        Object.Active = own != 0 && phase != 0;
        if (!Object.Active) return;
        unitIcon.Sprite = u.getUnitImageByTypePhase(unitType, phase);
        unitNumber.Value = u.getNumberText(own);
        updateStars(soldiers.HasField("star") ? soldiers.Int("star") : MostStars);
    }

    public virtual void updateStars(int starCount) => stars.Show(starCount);
}

/// <summary>Soldiers of a city's garrison, or the player's own soldiers who are away from home.</summary>
public class CtlWWBattleItemUnit : SoldierCell;

/// <summary>Soldiers of an army that waits for its fight.</summary>
public class CtlWWBattleWaitItemUnit : SoldierCell;

/// <summary>Soldiers of an army that has fought.</summary>
public class CtlWWBattleHistoryItemUnit : SoldierCell;
