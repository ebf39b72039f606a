using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>Turns a card over: it becomes narrow, shows its other face, and becomes wide again.</summary>
public class AnimFlipEffect : GameBehaviour
{
    public SceneObject front, back;

    /// <summary>How much narrower or wider the card becomes in a frame, as a share of its width.</summary>
    public float step = 0.1f;

    public bool flipBack, flagZero, flipFront;

    public override void OnFrame()
    {
        if (flipBack) playFlipBack();
        if (flipFront) playFlipFront();
    }

    public virtual void flipToBack() => flipBack = true;

    public virtual void flipToFront() => flipFront = true;

    public virtual void playFlipBack()
    {
        if (Turn(front, back)) flipBack = false;
    }

    public virtual void playFlipFront()
    {
        if (Turn(back, front)) flipFront = false;
    }

    /// <summary>Turns the card a little further. Returns true when it has been turned over.</summary>
    private bool Turn(SceneObject from, SceneObject to)
    {
        var width = Object.LocalScale.X;
        if (width > 0 && !flagZero)
        {
            SetWidth(width -= step);
            if (width <= 0)
            {
                flagZero = true;
                from.Active = false;
                to.Active = true;
            }
        }
        if (!flagZero || Object.LocalScale.X >= 1) return false;
        SetWidth(width + step);
        if (Object.LocalScale.X < 1) return false;
        SetWidth(1);
        flagZero = false;
        return true;
    }

    private void SetWidth(float width) => Object.LocalScale = Object.LocalScale with { X = width };
}
