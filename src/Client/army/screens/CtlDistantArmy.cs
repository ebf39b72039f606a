using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>A list entry for one of the player's armies away from home, or for soldiers whom he has borrowed from his brotherhood.</summary>
public class CtlDistantArmy : GameBehaviour
{
    [Scene] public Text place, duty;
    [Scene] public List<CtlWWBattleItemUnit> soldiers;

    /// <param name="units">The army's soldiers, by type.</param>
    public void Show(string where, string what, XSONObject units)
    {
        (place.Value, duty.Value) = (where, what);
        foreach (var cell in soldiers)
        {
            cell.units = units;
            cell.updateUI();
        }
    }
}
