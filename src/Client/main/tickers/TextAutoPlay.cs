using System.Numerics;
using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>Moves a text from right to left through its object's box, again and again.</summary>
public class TextAutoPlay : Behaviour
{
    private const float Gap = 100;

    public SceneObject textContent;

    /// <summary>Units per second.</summary>
    public float speed = 30;

    public override void OnCreated() => (textContent.Anchor, textContent.Pivot) = (Anchor.Left, new Vector2(0, 0.5f));

    public override void OnFrame()
    {
        var place = textContent.AnchoredPosition;
        textContent.AnchoredPosition = place with { X = place.X <= -(Object.Width + Gap) ? Object.Width + 5 : place.X - speed * Stage.Clock.Step };
    }
}
