using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>What the player's soldiers can do, type by type.</summary>
public class CtlUnitInfoUI : LiveView
{
    [Scene] public List<CtlUnitInfoItem> unitItems;
    [Scene] public List<CtlUnitBuffItem> unitBuffs;

    /// <summary>The player's soldiers at the world's cities and on battle maps, and those whom his brotherhood has lent him.</summary>
    [Scene] public SceneObject distantArmies;

    private readonly List<CtlDistantArmy> armies = [];
    private (XSONObject AtCities, XSONObject Arenas, long Lent) shown;

    public override void OnEnabled()
    {
        shown = default;
        base.OnEnabled();
    }

    public override void updateUI()
    {
        i.renewDistantArmies();
        foreach (var item in unitItems)
        {
            item.Object.Active = u.isUnitTypeUnlocked(item.unitType);
            item.ownCount.Value = u.getNumberText(i.d.db.Long("units", item.unitType, "own"));
        }
        foreach (var item in unitBuffs) item.Object.Active = i.getUnitItemAtkBuff(item.unitType) > 0 || i.getUnitItemHealthBuff(item.unitType) > 0;
        unitBuffs[0].Object.Parent.Active = unitBuffs.Exists(item => item.Object.Active);
        if (shown != (shown = (i.ownArmies, u.ctlRTSEntranceUI.arenaList, i.d.db.Long("units", "broArmy", "own")))) showDistantArmies();
    }

    private void showDistantArmies()
    {
        var (cities, arenas, lent) = (i.ownArmies, i.arenasWithArmy.ToList(), i.d.db.At("units", "broArmy"));
        var count = cities.Count + arenas.Count + (shown.Lent > 0 ? 1 : 0);
        distantArmies.Active = count > 0;
        armies.Show(distantArmies, "DistantArmy", count, (row, at) =>
        {
            if (at < cities.Count) row.Show(u.getCityName(cities.keys[at]), i.lng.getText(i.isCityOwner(cities.keys[at]) ? "OnGuard" : "WaitingOpponent"), cities[at]);
            else if (at - cities.Count < arenas.Count) row.Show(u.getArenaTitle(arenas[at - cities.Count]), i.lng.getText("BattleMap"), arenas[at - cities.Count]["army"]);
            else row.Show(i.lng.getText("BorrowedSoldiers"), u.getTypedText(u.getBrotherhoodName()), XSONObject.obj.With((lent.Text("unitType"), lent.deepClone())));
        });
    }
}

/// <summary>One type of soldiers. Values of zero aren't shown.</summary>
public class CtlUnitInfoItem : GameBehaviour
{
    private const int Columns = 4, Line = 20, Frame = 46;

    public string unitType;

    [Scene("unitIcon")] public Image unitIconImage;
    [Scene("unitName")] public Text unitNameText;

    /// <summary>How many soldiers of this type are at home.</summary>
    [Scene] public Text ownCount;

    [Scene] public SceneObject[] stars;
    [Scene] public List<CtlUnitAttribute> attributes;

    public override void OnEnabled()
    {
        updateStars(shownStars);
        updateUI();
    }

    protected virtual int shownStars => u.getShownStars(unitType);

    public virtual void updateUI()
    {
        describe();
        var lines = (attributes.Count(attribute => attribute.Object.Active) + Columns - 1) / Columns;
        Object.Size = Object.Size with { Y = Frame + Line * Math.Max(1, lines) };
    }

    protected virtual void describe()
    {
        unitIconImage.Sprite = u.getCurrentUnitImageByType(unitType);
        unitNameText.Value = u.getUnitTitle(unitType);
        foreach (var attribute in attributes) attribute.Show(u.getUnitAttribute(unitType, attribute.value));
    }

    public virtual void updateStars(int starCount) => stars.Show(starCount);
}

/// <summary>An attribute of soldiers, such as their attack, with its name.</summary>
public class CtlUnitAttribute : GameBehaviour
{
    /// <summary>The name of the attribute's field in the record of the soldiers.</summary>
    public string value;

    [Scene("nr")] public Text nrText;

    /// <summary>The attribute's present value. Used only on the screen where <see cref="nrText"/> says how much a scroll adds to it.</summary>
    [Scene(Optional = true)] public Text held;

    public void Show(string number)
    {
        Object.Active = number != "";
        nrText.Value = number;
    }
}
