using Quorvel.Engine;
using SkiaSharp;

namespace Quorvel.Client;

/// <summary>One kind of the opponent's soldiers: how strong they are, and how many there are, not counting those whom he hides.</summary>
public class CtlBattleIntelItem : GameBehaviour
{
    private static readonly SKColorF Borrowed = new(0.93f, 0.09f, 0.09f, 0.7f);

    /// <summary>The type of these soldiers. For the brotherhood's army, it comes from the opponent's record.</summary>
    public string unitType = "";
    public bool isBroArmy;

    [Scene("battleUI")] public CtlBattleUI ctlBattleUI;
    [Scene] public Panel textBG;
    [Scene] public Image UnitIcon;
    [Scene] public Text TypeName, UnitName, UnitNr, UnitHPNr, UnitAtkNr;
    [Scene] public Image[] stars;

    /// <summary>Where the row is in the list. Kinds of soldiers that the opponent doesn't have come last.</summary>
    internal int order { get; private set; }

    public virtual void updateUI()
    {
        if (ctlBattleUI.battleUnitsInfo is not { } army) return;
        if (isBroArmy) unitType = army.Text("broArmyUnitType");
        var name = isBroArmy ? "broArmy" : unitType;
        var owner = isBroArmy ? i.lng.getText("Brotherhood") + " " : "";
        var present = isBroArmy || army.Long(name + "Nr") > 0;
        order = Array.IndexOf(Names.Units, unitType) + (present ? 0 : Names.Units.Length);
        Object.ShowPresence(stars, present);
        if (isBroArmy) textBG.Color = Borrowed;
        else textBG.Alpha = present ? 1 : 0.35f;
        UnitIcon.Sprite = u.getUnitImageByTypePhase(unitType, army.Int(name + "Phase"));
        TypeName.Value = owner + u.getUnitTypeShowName(unitType);
        UnitName.Value = owner + army.Text(name + "NameText");
        if (isBroArmy) (TypeName.Instead, UnitName.Instead) = (i.lng.getText("Brotherhood"), army.Text(name + "NameText"));
        UnitNr.Value = army.Text(name + "NrText");
        UnitHPNr.Value = army.Text(name + "HPText");
        UnitAtkNr.Value = army.Text(name + "AtkText");
        updateStars(army.Int(name + "Star"));
    }

    public virtual void updateStars(int starCount) => stars.Light(starCount);
}
