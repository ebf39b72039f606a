using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>Soldiers who don't stand in the player's camps, or aren't his own: whose they are or where they are, and what they are doing.</summary>
public class CtlDistantArmy : GameBehaviour
{
    [Scene] public Text place, duty;
    [Scene] public List<CtlWWBattleItemUnit> soldiers;

    /// <param name="units">By their types.</param>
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
