using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>An army of the battle that runs, as a bar that falls with each blow.</summary>
public class FightingArmy : GameBehaviour
{
    [Scene] public Image left, wound;
    [Scene] public SceneObject blows;

    private bool falls;

    /// <summary>True when a blow begins to tell.</summary>
    /// <param name="share">What is left of it.</param>
    /// <param name="before">What was left a moment ago.</param>
    public bool Show(float share, float before)
    {
        var fell = falls;
        falls = share < left.Fill;
        (left.Fill, wound.Fill) = (share, before);
        return falls && !fell;
    }

    public void Strike()
    {
        blows.Active = false;
        blows.Anchor = Anchor.At(left.Fill, 0.5f);
        blows.Active = true;
    }
}
