using System.Numerics;
using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>
/// Drags the battle map along with the pointer, and zooms it with the wheel or a pinch. The player never sees beyond the map's edges,
/// and can't move the map while a popup is open.
/// </summary>
public class CtlRTSZoom : GameBehaviour, IPointerDrag, IPointerScroll, IPointerClick
{
    /// <summary>The map's edges, in its units.</summary>
    public float cameraLeftLimit = -2048, cameraRightLimit = 2048, cameraTopLimit = 1024, cameraBottomLimit = -1024;

    /// <summary>The largest <see cref="size"/>, when the map is fully zoomed out, and the smallest, when it is fully zoomed in.</summary>
    public float maxSize = 1024, minSize = 375;

    /// <summary>How closely the map follows the wheel and the pointer. At 30 it follows them exactly, at 15 it moves half as far.</summary>
    public float zoomSpeed = 5, panSpeed = 10;

    /// <summary>By how much a step of the wheel changes <see cref="size"/>.</summary>
    public float scrollRatio = 30;

    /// <summary>How many map units the map moves for each unit that the pointer moves, so that the same ground stays below the pointer.</summary>
    public float panSensitivity = 2;

    public float targetSize, vertExtent, horzExtent;
    public Vector2 targetPosition;

    /// <summary>Whether the map follows the player's drag or zoom in this frame. It doesn't while a popup is open.</summary>
    public bool allowZoom;

    public Camera bgCamera, midCamera;

    /// <summary>How fast a glide approaches its goal: how many times a second the remaining distance shrinks by a factor of e.</summary>
    private const float GlideSpeed = 18;

    /// <summary>
    /// The space that is kept free around a place: for its menu, the title above, the details below, and the standings in the upper right corner.
    /// </summary>
    private const float MenuSide = 160, MenuTop = 225, MenuBottom = 122, Standings = 450;

    private Vector2 pulled, pointer;

    /// <summary>Where the map is gliding to, or null.</summary>
    private Vector2? goal;
    private float wheel, pinch = 1;

    private float aspect => Stage.View.Width / Stage.View.Height;

    /// <summary>The largest size at which the map still fills the window. In a wide window, the map's width is the limit.</summary>
    private float largest => Math.Max(minSize, Math.Min(maxSize, (cameraRightLimit - cameraLeftLimit) / 2 / aspect));

    /// <summary>Half the height of the visible part, in the map's units.</summary>
    public float size => Stage.View.Height / 2 / bgCamera.Zoom;

    /// <summary>The middle of the visible part, without the shake of an explosion.</summary>
    public Vector2 eye => placeOf(bgCamera) is var place ? new Vector2(place.X, place.Y) : default;

    public override void OnEnabled()
    {
        Stage.View.Changed += keep;
        keep();
    }

    public override void OnDisabled() => Stage.View.Changed -= keep;

    public void OnDrag(PointerEvent pointer)
    {
        if (!u.uguiEventLock) pulled += pointer.Delta;
    }

    public void OnScroll(PointerEvent pointer)
    {
        (wheel, pinch) = (wheel + pointer.Scroll.Y, pinch * pointer.Pinch);
        this.pointer = pointer.Position;
    }

    /// <summary>
    /// Called for clicks that hit no place. A click on one of the player's own armies opens the place to which it marches. Any other click closes
    /// the menu of a place.
    /// </summary>
    public void OnPointerClick(PointerEvent pointer)
    {
        if (u.rtsMap.armies.OwnAt(pointer.Position) is { } army) army.OpenTarget();
        else u.rtsMap.cityMenusUI?.Active = false;
    }

    public override void OnDisplayFrame(float seconds)
    {
        allowZoom = (pulled != default || wheel != 0 || pinch != 1) && u.rtsMap.activePopupUI is null;
        if (allowZoom)
        {
            goal = null;
            follow();
        }
        else if (goal is { } place) glide(place, seconds);
        (pulled, wheel, pinch) = (default, 0, 1);
    }

    /// <summary>Shows a place in the middle, as far as the map's edges allow.</summary>
    public void lookAt(Vector2 place, float halfHeight)
    {
        goal = null;
        targetSize = Math.Clamp(halfHeight, minSize, largest);
        targetPosition = keptIn(place, targetSize);
        show(targetPosition, targetSize);
    }

    /// <summary>Lets the map glide until there is enough space for the menu around a place.</summary>
    public void makeRoomFor(SceneObject place)
    {
        var (at, view) = (midCamera.WorldToScreen(place.Position), Stage.View);
        var free = new Vector2(
            Math.Max(MenuSide, Math.Min(at.X, view.Width - (at.Y > view.Height - Standings ? Standings : MenuSide))),
            Math.Max(MenuBottom, Math.Min(at.Y, view.Height - MenuTop)));
        if (free != new Vector2(at.X, at.Y)) goal = keptIn(eye + (new Vector2(at.X, at.Y) - free) / midCamera.Zoom, size);
    }

    private void glide(Vector2 place, float seconds)
    {
        var next = Vector2.Lerp(eye, place, 1 - MathF.Exp(-seconds * GlideSpeed));
        if (Vector2.Distance(next, place) * midCamera.Zoom < 0.5f) (next, goal) = (place, null);
        show(next, size);
    }

    private void follow()
    {
        (vertExtent, horzExtent, panSensitivity) = (size, size * aspect, 1 / bgCamera.Zoom);
        targetPosition = keptIn(eye - pulled * panSensitivity, size);
        targetSize = size;
        if (wheel != 0) targetSize = Math.Clamp(size + scrollRatio * wheel, minSize, largest);
        if (pinch != 1) targetSize = Math.Clamp(size / pinch, minSize, largest);
        // While the map zooms, the same ground stays under the pointer.
        var below = (pointer - new Vector2(Stage.View.Width, Stage.View.Height) / 2) / bgCamera.Zoom;
        if (targetSize != size) targetPosition += below * (1 - targetSize / size);
        targetPosition = keptIn(targetPosition, targetSize);
        // TrueStep is the same at every frame rate, so a drag moves the map equally far on every display.
        var step = Stage.Clock.TrueStep;
        show(Vector2.Lerp(eye, targetPosition, Math.Min(1, step * panSpeed)), float.Lerp(size, targetSize, Math.Min(1, step * zoomSpeed)));
    }

    private void keep() => lookAt(eye, targetSize > 0 ? targetSize : size);

    /// <summary>
    /// The nearest position from which nothing beyond the map's edges is visible. If the window shows more than
    /// the map's width, the map's right edge is at the window's right edge.
    /// </summary>
    private Vector2 keptIn(Vector2 place, float halfHeight)
    {
        var half = new Vector2(halfHeight * aspect, halfHeight);
        return new Vector2(
            Math.Min(Math.Max(place.X, cameraLeftLimit + half.X), cameraRightLimit - half.X),
            Math.Max(Math.Min(place.Y, cameraTopLimit - half.Y), cameraBottomLimit + half.Y));
    }

    private void show(Vector2 place, float halfHeight)
    {
        foreach (var camera in (ReadOnlySpan<Camera>)[bgCamera, midCamera, u.rtsOverlayCamera])
        {
            camera.Zoom = Stage.View.Height / 2 / halfHeight;
            camera.Object.LocalPosition += new Vector3(place, 0) - placeOf(camera) with { Z = 0 };
        }
    }

    private static Vector3 placeOf(Camera camera) => camera.Object.LocalPosition - (camera.Get<AnimCameraEffect>()?.oldPosition ?? default);
}
