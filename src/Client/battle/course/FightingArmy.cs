using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>One of the two armies in a battle under way: its soldiers charge and fall, and each blow makes it weaker.</summary>
public class FightingArmy : GameBehaviour
{
    [Scene] public Image left, wound;
    [Scene] public SceneObject blows, ranks;

    /// <summary>For each kind of soldier, the share that survives the battle. The kinds are in the order in which the ranks are drawn.</summary>
    private readonly float[] survivors = new float[Names.Units.Length];

    private bool falls;

    /// <param name="units">The army's soldiers; null while they are unknown.</param>
    public void Enlist(XSONObject units, XSONObject lost)
    {
        for (var at = 0; at < survivors.Length; at++)
        {
            // On both sides, the infantry is in front.
            var type = Names.Units[left.FillReverse ? at : ^(at + 1)];
            var own = units.Long(type, "own");
            ranks.Children[at].Active = own > 0;
            ranks.Children[at].Get<Image>().Sprite = u.getUnitImageByTypePhase(type, units.Int(type, "unitPhase"));
            survivors[at] = own > 0 ? 1 - lost.Long(type) / (float)own : 0;
        }
    }

    /// <summary>Shows how much of the army is left. Returns true when a blow begins to take effect.</summary>
    /// <param name="share">The share of the army that is left.</param>
    /// <param name="before">The share that was left a moment ago.</param>
    /// <param name="struck">The share of all blows that have taken effect.</param>
    public bool Show(float share, float before, float struck)
    {
        var fell = falls;
        falls = share < left.Fill;
        (left.Fill, wound.Fill) = (share, before);
        for (var at = 0; at < survivors.Length; at++) ranks.Children[at].Get<Image>().Alpha = 0.2f + 0.8f * (1 - struck * (1 - survivors[at]));
        return falls && !fell;
    }

    /// <summary>The other army charges, and this one reels.</summary>
    public void Strike(FightingArmy by)
    {
        by.ranks.Get<Animator>().Play(by.ranks.ScreenPoint().X < ranks.ScreenPoint().X ? "ChargeRight" : "ChargeLeft");
        ranks.Get<Animator>().Play("Shaken");
        blows.Active = false;
        blows.Anchor = Anchor.At(left.FillReverse ? 1 - left.Fill : left.Fill, 0.5f);
        blows.Active = true;
    }
}
