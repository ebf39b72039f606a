using System.Numerics;
using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>Drags the land along with the pointer, and zooms it by wheel or pinch. Its edges never come into view.</summary>
public partial class CityCamera : GameBehaviour, IPointerDrag, IPointerScroll
{
    /// <summary>The zoom levels at which the view comes to rest. Pictures need no stretching there, so they are sharp and drawn fast.</summary>
    private static readonly float[] levels = [MathF.Sqrt(0.5f), 1, MathF.Sqrt(2)];

    /// <summary>The share of the distance that is still left after the view has moved for a second.</summary>
    private const float Haste = 0.0005f;

    /// <summary>How many seconds it takes the gliding land to lose two thirds of its speed, and the speed in units per second below which it stops.</summary>
    private const float GlideTime = 0.22f, Slowest = 10;

    private Camera camera;
    private Vector2 land;

    /// <summary>The zoom toward which the view is moving, and the one that the player has asked for.</summary>
    private float zoom = 1, wish = 1;

    /// <summary>A point of the land, and the point of the window where it stays while the view zooms.</summary>
    private Vector2 below, pointer;

    private readonly Momentum momentum = new();

    public override void OnEnabled()
    {
        camera = u.buildingCamera;
        land = u.ctlBackLayer.Object.Size;
        Stage.View.Changed += Resize;
        Stage.Pointer.Pressed += Catch;
        Keep();
    }

    public override void OnDisabled()
    {
        Stage.View.Changed -= Resize;
        Stage.Pointer.Pressed -= Catch;
        momentum.Stop();
    }

    public void OnDragStart(PointerEvent pointer)
    {
        momentum.Take();
        (goal, home, isChosen, camera.Zoom) = (null, null, true, zoom);
    }

    public void OnDrag(PointerEvent pointer)
    {
        var moved = -pointer.Delta / camera.Zoom;
        momentum.Pull(moved);
        Move(moved);
    }

    public void OnDragEnd(PointerEvent pointer) => momentum.LetGo();

    public void OnScroll(PointerEvent pointer)
    {
        this.pointer = pointer.Position;
        below = At(pointer.Position);
        (goal, home, isChosen) = (null, null, true);
        momentum.Stop();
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
        // The game doesn't move the view while a finger or a mouse button is down.
        if (goal is { } to && !Stage.Pointer.IsDown)
        {
            GoOn(to, seconds);
            below = At(pointer);
        }
        if (momentum.SecondsAlone(seconds) is > 0 and var alone && momentum.Speed != default) Glide(alone);
    }

    /// <summary>Stops the land if it is still gliding when the player presses, so that nothing moves away from under his finger.</summary>
    private void Catch(PointerEvent pointer) => momentum.Stop();

    private void Glide(float seconds)
    {
        var (speed, left) = (momentum.Speed, MathF.Exp(-seconds / GlideTime));
        Move(speed * GlideTime * (1 - left));
        momentum.Speed = speed.Length() * left < Slowest ? default : speed * left;
    }

    /// <summary>Of all zoom levels at which the land fills the window, the one that is closest to the wanted zoom.</summary>
    private float Nearest(float wanted)
    {
        var least = Math.Max(Stage.View.Width / land.X, Stage.View.Height / land.Y);
        return levels.Where(level => level >= least).DefaultIfEmpty(least).MinBy(level => MathF.Abs(MathF.Log(level / wanted)));
    }

    private Vector2 At(Vector2 screenPoint) => camera.ScreenToWorld(new Vector3(screenPoint, 0)) is var place ? new Vector2(place.X, place.Y) : default;

    /// <summary>Makes sure that a building that is being placed stays in view when the window becomes smaller.</summary>
    private void Resize()
    {
        Keep();
        u.buildingUIRoot.Get<DepthOrder>().Held?.Get<CtlBuildingAnimation>().bringIntoView();
    }

    private void Keep()
    {
        zoom = camera.Zoom = Nearest(wish);
        Move(default);
    }

    private void Move(Vector2 by) => camera.Object.LocalPosition = new Vector3(KeptOnLand(Eye + by), camera.Object.LocalPosition.Z);

    private Vector2 KeptOnLand(Vector2 eye)
    {
        var room = Vector2.Max(default, (land - new Vector2(Stage.View.Width, Stage.View.Height) / camera.Zoom) / 2);
        return Vector2.Clamp(eye, -room, room);
    }

    private Vector2 Eye => new(camera.Object.LocalPosition.X, camera.Object.LocalPosition.Y);
}
