using System.Numerics;
using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>Pulls the land along with the pointer, and nears it by wheel or pinch. Its edges never come into view.</summary>
public class CityCamera : GameBehaviour, IPointerDrag, IPointerScroll
{
    /// <summary>The view rests where pictures need no stretching: there they are sharp, and drawn fast.</summary>
    private static readonly float[] levels = [MathF.Sqrt(0.5f), 1, MathF.Sqrt(2)];

    /// <summary>The share of its way that the view has still before it after a second.</summary>
    private const float Haste = 0.0005f;

    /// <summary>Seconds in which a gliding land loses two thirds of its speed, and units a second below which it rests.</summary>
    private const float GlideTime = 0.22f, Slowest = 10;

    private Camera camera;
    private Vector2 land;

    /// <summary>What the view is on its way to, what the player has asked for, and the place of the land that stays below the pointer meanwhile.</summary>
    private float zoom = 1, wish = 1;
    private Vector2 below, pointer;

    private readonly Momentum momentum = new();

    /// <summary>Where the view is on its way to, so that something comes into view.</summary>
    private Vector2? goal;

    /// <summary>Where the player had left the view before the game moved it, until he moves it himself.</summary>
    private Vector2? home;

    /// <summary>He has pulled the land or turned the wheel: else the view steps back by itself as the city grows.</summary>
    private bool isChosen;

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
        // Below a finger nothing moves.
        if (goal is { } to && !Stage.Pointer.IsDown)
        {
            GoOn(to, seconds);
            below = At(pointer);
        }
        if (momentum.SecondsAlone(seconds) is > 0 and var alone && momentum.Speed != default) Glide(alone);
    }

    /// <summary>Steps back until all that stands in the city is in view, as far as the window allows.</summary>
    public void ShowAll(SceneObject buildings)
    {
        isChosen = false;
        wish = Fits(buildings, Eye, 1) ? 1 : levels[0];
        Keep();
    }

    /// <summary>All roofs stand below the top bar, at least the greater part of them, and all names above the main buttons.</summary>
    private bool Fits(SceneObject buildings, Vector2 eye, float zoom)
    {
        const float Top = 50, Foot = 87;
        var half = new Vector2(Stage.View.Width, Stage.View.Height) / 2 / zoom;
        foreach (var building in buildings.Children)
        {
            var (place, size) = (new Vector2(building.Position.X, building.Position.Y) - eye, building.Size);
            if (MathF.Abs(place.X) + size.X / 4 > half.X || place.Y + size.Y / 5 > half.Y - Top / zoom || place.Y - size.Y / 2 < Foot / zoom - half.Y) return false;
        }
        return true;
    }

    /// <summary>Moves the view as little as brings that part of the land out from the window's edges and from below the main controls.</summary>
    public void Bring(Vector2 low, Vector2 high)
    {
        const float Top = 100;
        var wanted = Seeing(low, high, Eye, Top);
        if (wanted != Eye) home ??= Eye;
        goal = wanted == Eye ? null : wanted;
        momentum.Stop();
    }

    /// <summary>What the player presses doesn't glide away below his finger.</summary>
    private void Catch(PointerEvent pointer) => momentum.Stop();

    private void Glide(float seconds)
    {
        var (speed, left) = (momentum.Speed, MathF.Exp(-seconds / GlideTime));
        Move(speed * GlideTime * (1 - left));
        momentum.Speed = speed.Length() * left < Slowest ? default : speed * left;
    }

    /// <summary>Goes back to where the player had left the view, as far as that part of the land stays in it.</summary>
    public void Return((Vector2 Low, Vector2 High)? seen)
    {
        // Above a roof there is sky, which the top bar may cover.
        const float Top = 32;
        var before = home ?? Eye;
        if (!isChosen && wish == 1 && !Fits(u.buildingUIRoot, before, 1) && Fits(u.buildingUIRoot, before, levels[0]))
        {
            pointer = new Vector2(Stage.View.Width, Stage.View.Height) / 2;
            below = At(pointer);
            zoom = Nearest(wish = levels[0]);
        }
        goal = seen is var (low, high) ? Seeing(low, high, before, Top) : before;
        momentum.Stop();
    }

    private Vector2 Seeing(Vector2 low, Vector2 high, Vector2 from, float top)
    {
        const float Edge = 12, Right = 164;
        var half = new Vector2(Stage.View.Width, Stage.View.Height) / 2;
        var last = low + (half - new Vector2(Edge)) / zoom;
        var wanted = Vector2.Min(Vector2.Max(from, high - (half - new Vector2(Right, top)) / zoom), last);
        // At the land's right edge it comes out below the column there.
        var (beside, below) = (KeptOnLand(wanted).X + (half.X - CtlBackLayer.Column.X) / zoom, high.Y - (half.Y - CtlBackLayer.Column.Y) / zoom);
        return high.X > beside ? wanted with { Y = Math.Min(Math.Max(wanted.Y, below), last.Y) } : wanted;
    }

    private void GoOn(Vector2 to, float seconds)
    {
        var before = Eye;
        var left = (to - before) * MathF.Pow(Haste, seconds);
        Move(to - before - (left.LengthSquared() < 0.25f ? default : left));
        // The land may end before.
        if (Eye == before || Eye == to) goal = null;
    }

    /// <summary>The nearest level at which the land fills the window.</summary>
    private float Nearest(float wanted)
    {
        var least = Math.Max(Stage.View.Width / land.X, Stage.View.Height / land.Y);
        return levels.Where(level => level >= least).DefaultIfEmpty(least).MinBy(level => MathF.Abs(MathF.Log(level / wanted)));
    }

    private Vector2 At(Vector2 screenPoint) => camera.ScreenToWorld(new Vector3(screenPoint, 0)) is var place ? new Vector2(place.X, place.Y) : default;

    /// <summary>Who looks for a building's place doesn't lose it in a smaller window.</summary>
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
