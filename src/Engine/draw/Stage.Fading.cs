namespace Quorvel.Engine;

/// <summary>Lets an object fade out after it has been hidden. It takes no presses meanwhile, and costs nothing afterwards.</summary>
public sealed partial class Stage
{
    private SceneObject? fading;
    private float fadingTime, fadingLeft;

    /// <summary>
    /// True while the stage plans how to draw a fading object. The object is hidden, so <see cref="SceneObject.ActiveInScene"/>
    /// is false for everything inside it. <see cref="SceneObject.Active"/> still tells which parts were visible.
    /// </summary>
    private bool inFading;

    /// <summary>Fades out an object that has just been hidden. If its parents were hidden, too, they fade out with it.</summary>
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
