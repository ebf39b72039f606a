using System.Numerics;
using Quorvel.Engine;
using SkiaSharp;

namespace Quorvel.Client;

/// <summary>
/// The land below the city. If a building's buttons are open, a press on the land closes them. Otherwise it opens
/// the shop, and what the player buys there appears near the pressed place.
/// </summary>
public class CtlBackLayer : GameBehaviour, IPointerClick
{
    /// <summary>The size of the column of displays in the view's upper right corner: battles, the election, the shield.</summary>
    public static readonly Vector2 Column = new(238, 208);

    public SceneObject popupShopBuilding;

    /// <summary>Whether all buildings have been put into the city. Until then, presses on the land do nothing.</summary>
    public bool allowTouch;

    public override void OnEnabled()
    {
        if (i.isGreenBG) Get<Image>().Sprite = u.getSprite("bgGreen");
    }

    /// <summary>
    /// A press on a message is ignored, because it isn't meant for the land behind it. In a city that can't have any more
    /// buildings, a press never opens the shop.
    /// </summary>
    public virtual void OnPointerClick(PointerEvent pointer)
    {
        if (!u.toastMsg.isAt(pointer.Position) && (u.activePopupButtons is not null || !isComplete)) press(u.buildingCamera.ScreenToWorld(new Vector3(pointer.Position, 0)));
    }

    /// <summary>Acts as if the player had pressed the land at the given place.</summary>
    public virtual void PointerBuild(float x, float y, float z) => press(new Vector3(x, y, z));

    /// <summary>
    /// The nearest place where something of the given size is entirely on the land. If the main controls cover it there, the player can scroll until
    /// it is visible.
    /// </summary>
    public Vector3 keepOnLand(Vector3 place, Vector2 size)
    {
        var room = new Vector3((Object.Size - size) / 2 - new Vector2(20, 70), 0);
        place = Vector3.Clamp(place, -room, room) with { Z = place.Z };
        // The view can't move beyond the land, so anything in the land's upper right corner would stay hidden behind the column of displays.
        var beyond = new Vector2(place.X, place.Y) + (size - Object.Size) / 2 + Column / u.buildingCamera.Zoom;
        if (beyond.X <= 0 || beyond.Y <= 0) return place;
        return beyond.X < beyond.Y ? place with { X = place.X - beyond.X } : place with { Y = place.Y - beyond.Y };
    }

    /// <summary>
    /// The nearest place for a new building of the given size that isn't too close to the land's lower edge: the view must be able to show the whole
    /// building above the main buttons.
    /// </summary>
    public Vector3 propose(Vector3 place, Vector2 size)
    {
        const float Foot = 100;
        place = keepOnLand(place, size);
        return place with { Y = Math.Max(place.Y, MathF.Ceiling((size.Y - Object.Height) / 2 + Foot / u.buildingCamera.Zoom)) };
    }

    /// <summary>Whether a road runs through a plot of the given size around the place.</summary>
    public bool isOnRoad(Vector2 place, Vector2 size)
    {
        var corner = new Vector2(place.X, -place.Y) + (Object.Size - size) / 2;
        return Get<Image>().Sprite.Roads.Cross(SKRect.Create(corner.X, corner.Y, size.X, size.Y));
    }

    public bool holds(Vector3 place) => MathF.Abs(place.X) <= Object.Width / 2 && MathF.Abs(place.Y) <= Object.Height / 2;

    /// <summary>Whether the city has as many buildings as the palace allows at its highest level.</summary>
    private bool isComplete => UIEngine.BuildingTypes.All(type => new BuildTerms(i, type) is { isFull: true, hasPalace: true });

    private void press(Vector3 place)
    {
        if (!allowTouch) return;
        if (u.activePopupButtons is not null)
        {
            u.unsetPopupButtons(true);
            return;
        }
        if (!u.allowPopup || u.moveLock || u.ctlNoticeUI?.activeUI is { speaksAlone: true }) return;
        u.clickPosition = new Vector3(MathF.Floor(place.X), MathF.Floor(place.Y), MathF.Floor(place.Z));
        u.setPopupUI(popupShopBuilding ?? Stage.Screens.Find("shopBuildingUI"), "");
        tellNotices(u.ctlNoticeUI);
    }

    private static void tellNotices(CtlNoticeUI notices)
    {
        if (notices is null) return;
        notices.finishAndStartNotice("n1", "n2");
        if (notices.activeIndex == "n6") notices.finishAndStartNotice("n6", "n6a");
        if (notices.activeIndex == "n15") notices.finishAndStartNotice("n15", "n15a");
        if (notices.activeIndex == "n19") notices.finishAndStartNotice("n19", "n19a");
    }
}
