using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>
/// The garrison that defends a city. During a battle for the city, these are the soldiers who are left. The screen sets the city and then
/// calls <see cref="updateUI"/>.
/// </summary>
public class CtlWWDefenseItem : GameBehaviour
{
    public string ucid = "";

    /// <summary>The city's live record, and its row in the world's table.</summary>
    public XSONObject dynPointer, staPointer;

    /// <summary>The soldiers that are shown, grouped by type.</summary>
    public XSONObject units;

    [Scene("lightInfantry")] public CtlWWBattleItemUnit lightInfantryUnit;
    [Scene("heavyInfantry")] public CtlWWBattleItemUnit heavyInfantryUnit;
    [Scene("longRange")] public CtlWWBattleItemUnit longRangeUnit;
    [Scene("cavalry")] public CtlWWBattleItemUnit cavalryUnit;
    [Scene("airForce")] public CtlWWBattleItemUnit airForceUnit;
    [Scene("navy")] public CtlWWBattleItemUnit navyUnit;
    [Scene] public SceneObject fallen;

    /// <summary>Tells an attacker that the city's holders may have sent more soldiers, whom he can't see.</summary>
    [Scene] public SceneObject holders;

    public virtual void updateUI()
    {
        (dynPointer, staPointer) = (i.cityXSON.At(ucid), i.cityData.At(ucid));
        units = findUnits();
        foreach (var cell in (ReadOnlySpan<CtlWWBattleItemUnit>)[lightInfantryUnit, heavyInfantryUnit, longRangeUnit, cavalryUnit, airForceUnit, navyUnit])
        {
            cell.units = units;
            cell.updateUI();
        }
        fallen.Active = units is { Count: 0 };
        holders.Active = dynPointer.At("ownerList3") is { Count: > 0 } && !i.isCityOwner(ucid) && i.nobodyLeftIn(ucid) is null;
    }

    /// <summary>The garrison before anybody attacked it.</summary>
    public XSONObject whole => i.d.db.At("gameSettings", "worldWarSettings", $"cityStar{staPointer.Int("st")}Defense", "units");

    protected virtual XSONObject findUnits() => dynPointer.At("garrison") ?? whole;
}

/// <summary>The soldiers whom the player has sent to the city: to guard it if it is his, otherwise to attack it.</summary>
public class CtlWWGuardsItem : CtlWWDefenseItem
{
    [Scene] public Text defenseTitle;
    [Scene("holders")] public Text nextText;

    public override void updateUI()
    {
        base.updateUI();
        var isGuarding = i.isCityOwner(ucid);
        defenseTitle.Value = i.lng.getText(isGuarding ? "OwnGuards" : "UnitInfo");
        nextText.Value = i.lng.getText("WaitingOpponent");
        nextText.Object.Active = !isGuarding;
    }

    protected override XSONObject findUnits() => i.ownArmies.At(ucid);
}
