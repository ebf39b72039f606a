using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>A place on the list of brotherhoods by the cities that they hold.</summary>
public class CtlWWRankBrotherhoodItem : GameBehaviour
{
    /// <summary>The place, from 0.</summary>
    public int index;

    public bool allowUpdate, allowShow;
}
