using System.Numerics;
using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>Pulls the land along with the pointer, and nears it by wheel or pinch. Its edges never come into view.</summary>
public class CityCamera : GameBehaviour, IPointerDrag, IPointerScroll
{
    /// <summary>The view rests where pictures need no stretching: there they are sharp, and drawn fast.</summary>
    private static readonly float[] levels = [MathF.Sqrt(0.5f), 1, MathF.Sqrt(2)];

    /// <summary>Shares of the way that a pulled land glides on, and that the view nears its goal, in a second.</summary>
    private const float Friction = 0.01f, Haste = 0.0005f;

    private Camera camera;
    private Vector2 land;

    /// <summary>What the view is on its way to, what the player has asked for, and the place of the land that stays below the pointer meanwhile.</summary>
    private float zoom = 1, wish = 1;
    private Vector2 below, pointer;

    /// <summary>Units a second, once the pointer has let go.</summary>
    private Vector2 glide;
    private bool held;

    public override void OnEnabled()
    {
        camera = u.buildingCamera;
        land = u.ctlBackLayer.Object.Size;
        Stage.View.Changed += Keep;
        Keep();
    }

    public override void OnDisabled() => Stage.View.Changed -= Keep;

    public void OnDragStart(PointerEvent pointer) => (held, glide, camera.Zoom) = (true, default, zoom);

    public void OnDrag(PointerEvent pointer)
    {
        var moved = -pointer.Delta / camera.Zoom;
        glide = Vector2.Lerp(glide, moved / Stage.Clock.TrueStep, 0.4f);
        Move(moved);
    }

    public void OnDragEnd(PointerEvent pointer) => held = false;

    public void OnScroll(PointerEvent pointer)
    {
        this.pointer = pointer.Position;
        below = At(pointer.Position);
        glide = default;
        wish = Math.Clamp(wish * MathF.Pow(levels[^1], pointer.Scroll.Y) * pointer.Pinch, levels[0], levels[^1]);
        zoom = Nearest(wish);
    }

    public override void OnDisplayFrame(float seconds)
    {
        if (camera.Zoom != zoom)
        {
            var now = float.Lerp(zoom, camera.Zoom, MathF.Pow(Haste, seconds));
            camera.Zoom = MathF.Abs(now - zoom) < 0.002f ? zoom : now;
            Move(below - At(pointer));
        }
        if (held || glide == default) return;
        Move(glide * seconds);
        glide *= MathF.Pow(Friction, seconds);
        if (glide.LengthSquared() < 100) glide = default;
    }

    /// <summary>The nearest level at which the land fills the window.</summary>
    private float Nearest(float wanted)
    {
        var least = Math.Max(Stage.View.Width / land.X, Stage.View.Height / land.Y);
        return levels.Where(level => level >= least).DefaultIfEmpty(least).MinBy(level => MathF.Abs(MathF.Log(level / wanted)));
    }

    private Vector2 At(Vector2 screenPoint) => camera.ScreenToWorld(new Vector3(screenPoint, 0)) is var place ? new Vector2(place.X, place.Y) : default;

    private void Keep()
    {
        zoom = camera.Zoom = Nearest(wish);
        Move(default);
    }

    private void Move(Vector2 by)
    {
        var room = Vector2.Max(default, (land - new Vector2(Stage.View.Width, Stage.View.Height) / camera.Zoom) / 2);
        var eye = camera.Object.LocalPosition;
        camera.Object.LocalPosition = new Vector3(Vector2.Clamp(new Vector2(eye.X, eye.Y) + by, -room, room), eye.Z);
    }
}
