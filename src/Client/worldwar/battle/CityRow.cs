using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>
/// A row about the fight for a city, such as a fighter or a waiting army. The screen sets which city and which fighter or army the row
/// shows. When the row appears, it reads everything else from the city's record.
/// </summary>
public abstract class CityRow : GameBehaviour
{
    public string ucid = "";

    /// <summary>The city's live record, and its entry in the world's table.</summary>
    public XSONObject dynPointer, staPointer;

    public override void OnEnabled()
    {
        (dynPointer, staPointer) = (i.cityXSON.At(ucid), i.cityData.At(ucid));
        updateUI();
    }

    public abstract void updateUI();

    /// <summary>Shows the row, or fills it again if it is already shown.</summary>
    internal void show()
    {
        if (Object.ActiveInScene) OnEnabled();
        else Object.Active = true;
    }

    protected void tellWho(XSONObject who, Image nation, Text name, Image broIcon, Text broName)
    {
        (nation.SpriteName, name.Value) = (who.Text("nation"), who.Text("username"));
        var brotherhood = who.At("brotherhood");
        broIcon.Object.Active = brotherhood is not null;
        if (brotherhood is not null) broIcon.SpriteName = brotherhood.Text("brotherhoodIcon");
        broName.ShowBrotherhood(brotherhood is null ? null : brotherhood.Text("brotherhoodName"));
    }

    protected static void tellArmy(XSONObject units, IEnumerable<SoldierCell> cells)
    {
        foreach (var cell in cells)
        {
            cell.units = units;
            cell.updateUI();
        }
    }
}
