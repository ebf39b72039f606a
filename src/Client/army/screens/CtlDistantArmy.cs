using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>An army that isn't in the player's camps, or isn't his own: where it is or whose it is, and what it is doing.</summary>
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
