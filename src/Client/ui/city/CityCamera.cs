using System.Numerics;
using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>Pulls the land along with the pointer, and nears it by wheel or pinch. Its edges never come into view.</summary>
public class CityCamera : GameBehaviour, IPointerDrag, IPointerScroll
{
    private const float Nearest = 1.6f, WheelStep = 1.15f;

    /// <summary>Shares of the way that a pulled land glides on, and that the view nears its goal, in a second.</summary>
    private const float Friction = 0.01f, Haste = 0.0005f;

    private Camera camera;
    private Vector2 land;

    /// <summary>What the view is on its way to, and the place of the land that stays below the pointer meanwhile.</summary>
    private float zoom = 1;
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

    public void OnDragStart(PointerEvent pointer) => (held, glide, zoom) = (true, default, camera.Zoom);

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
        zoom = Math.Clamp(zoom * MathF.Pow(WheelStep, pointer.Scroll.Y) * pointer.Pinch, Farthest, Nearest);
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

    private float Farthest => Math.Max(Stage.View.Width / land.X, Stage.View.Height / land.Y);

    private Vector2 At(Vector2 screenPoint) => camera.ScreenToWorld(new Vector3(screenPoint, 0)) is var place ? new Vector2(place.X, place.Y) : default;

    private void Keep()
    {
        zoom = camera.Zoom = Math.Max(camera.Zoom, Farthest);
        Move(default);
    }

    private void Move(Vector2 by)
    {
        var room = Vector2.Max(default, (land - new Vector2(Stage.View.Width, Stage.View.Height) / camera.Zoom) / 2);
        var eye = camera.Object.LocalPosition;
        camera.Object.LocalPosition = new Vector3(Vector2.Clamp(new Vector2(eye.X, eye.Y) + by, -room, room), eye.Z);
    }
}
