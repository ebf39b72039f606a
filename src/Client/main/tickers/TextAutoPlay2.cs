using System.Numerics;
using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>Moves a text across this object from right to left, a number of times.</summary>
public class TextAutoPlay2 : Behaviour
{
    private const float Gap = 100;

    public SceneObject textContent;

    /// <summary>Units per second.</summary>
    public float speed = 30;

    /// <summary>How many passes are left.</summary>
    public int scrollTimeLeft;

    public bool scrollFinished;

    private float x { get => textContent.AnchoredPosition.X; set => textContent.AnchoredPosition = new Vector2(value, textContent.AnchoredPosition.Y); }

    private float resetPoint => Object.Width + 5;

    public override void OnCreated() => (textContent.Anchor, textContent.Pivot) = (Anchor.Left, new Vector2(0, 0.5f));

    public override void OnEnabled() => resetTextPosition();

    /// <summary>Starts over, for a new text.</summary>
    public virtual void resetTextPosition()
    {
        scrollFinished = false;
        x = resetPoint;
    }

    public override void OnFrame()
    {
        if (scrollTimeLeft < 1)
        {
            x = resetPoint;
            scrollFinished = true;
        }
        else if (x > -(textContent.Width + Gap)) x -= speed * Stage.Clock.Step;
        else
        {
            x = resetPoint;
            scrollTimeLeft--;
        }
    }
}
