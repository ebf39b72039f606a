namespace Quorvel.Engine;

/// <summary>What has closed is drawn a moment longer, ever paler. It takes no presses and costs nothing once it has gone.</summary>
public sealed partial class Stage
{
    private SceneObject? fading;
    private float fadingTime, fadingLeft;

    /// <summary>True while fading objects are drawn. They are hidden already, so those within them count as shown by their own flags.</summary>
    private bool inFading;

    /// <summary>Call this when an object has been hidden. What was hidden around it fades, too.</summary>
    public void FadeOut(SceneObject item, float seconds)
    {
        while (item.Parent is { ActiveInScene: false } parent) item = parent;
        if (item is { Destroyed: false, Parent: not null }) (fading, fadingTime, fadingLeft) = (item, seconds, seconds);
    }

    private void Fade(float seconds)
    {
        if (fading is null) return;
        fadingLeft -= seconds;
        if (fadingLeft <= 0 || fading.Destroyed || fading.ActiveInScene) fading = null;
        Change(inPlace: true);
    }

    private void PlanFading(DrawPlan to, in System.Numerics.Matrix3x2 toPixels)
    {
        to.Pale(Math.Clamp(fadingLeft / fadingTime, 0, 1));
        inFading = true;
        Plan(to, fading!, toPixels);
        inFading = false;
        to.EndPale();
    }
}
