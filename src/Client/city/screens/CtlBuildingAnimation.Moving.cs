using System.Numerics;
using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>
/// How the player presses and moves a building. Only one building at a time can be moved. The move ends when the player presses No, or presses Yes
/// where the building fits.
/// </summary>
public partial class CtlBuildingAnimation
{
    private const float HoldToMove = 1;

    public bool isMoving;

    /// <summary>Whether a press on the building may open its buttons.</summary>
    public bool allowPopupButton = true;

    /// <summary>How many seconds the current press has lasted.</summary>
    public float keptdowntime;

    public bool isKeptdown;

    /// <summary>Where the building stood before the move.</summary>
    public Vector3 origionalPos;

    /// <summary>Where the player took hold of the building, relative to its position.</summary>
    public Vector3 dragOffset;

    /// <summary>Whether the building overlaps the ground of another one, or the river.</summary>
    public bool isColliding => ground.Overlapping;

    /// <summary>
    /// Where Yes and No are shown: below the building, but never beyond the view's left or right edge, and never behind the column of displays in its upper
    /// right corner. Moving the view instead wouldn't always help, because the view can't go beyond the land's edge.
    /// </summary>
    public Vector3 buttonPos
    {
        get
        {
            var (half, view, column) = (u.temp.Size / 2, Stage.View, CtlBackLayer.Column);
            var at = u.buildingCamera.WorldToScreen(Object.Position - new Vector3(0, Object.Height / 2 + 28, 0));
            at.X = Math.Clamp(at.X, half.X, view.Width - half.X);
            if (at.X + half.X > view.Width - column.X) at.Y = Math.Min(at.Y, view.Height - column.Y - half.Y);
            return u.buildingCamera.ScreenToWorld(at);
        }
    }

    bool IPointerDrag.DragsAtOnce => isMoving;

    public virtual void OnPointerDown(PointerEvent pointer)
    {
        isKeptdown = true;
        anim.Play("Pressed");
        dragOffset = onGround(pointer) - Object.Position;
        playSelected();
    }

    public virtual void OnPointerUp(PointerEvent pointer)
    {
        (isKeptdown, keptdowntime) = (false, 0);
        if (isMoving) bringIntoView();
        // If the player has dragged the land, the press wasn't meant for the building.
        if (buildingInit || pointer.Dragging || u.moveLock || u.activePopupUI is not null || !allowPopupButton) return;
        u.setPopupButtons(buildingID);
        u.activeBuildingObj = Object;
    }

    /// <summary>Only a building that is being moved takes the drag. Otherwise the land is dragged.</summary>
    bool IPointerDrag.TakesDrag(PointerEvent pointer) => isMoving;

    public virtual void OnDrag(PointerEvent pointer)
    {
        if (!isMoving) return;
        Object.Position = onLand(onGround(pointer) - dragOffset);
        u.placingHint.Active = false;
    }

    /// <summary>Begins to move the building when it has been pressed for long enough.</summary>
    public virtual void checkMove()
    {
        if (keptdowntime < HoldToMove || u.temp.Active || isMoving || u.moveLock) return;
        u.unsetPopupButtons(false);
        beginMove();
    }

    private void beginMove()
    {
        origionalPos = Object.Position;
        (isMoving, allowPopupButton, u.moveLock, u.allowPopup) = (true, false, true, false);
        order.Held = Object;
        u.temp.Position = buttonPos;
        u.temp.Active = true;
        u.placingHint.Active = buildingInit && i.d.db.Int("buildings", "buildingCount") < 2 && !u.ctlNoticeUI.tellsOfPlacing;
        u.temp.GetInChildren<BtnYes>().target = u.temp.GetInChildren<BtnNo>().target = this;
        if (!isKeptdown) bringIntoView();
    }

    /// <summary>Brings the whole building into view, with Yes and No below it.</summary>
    public void bringIntoView() => u.cityCamera.Bring(surroundings.Low, surroundings.High);

    private (Vector2 Low, Vector2 High) surroundings
    {
        get
        {
            const float Buttons = 130;
            var (place, zoom) = (new Vector2(Object.Position.X, Object.Position.Y), u.buildingCamera.Zoom);
            // When the city is zoomed out, Yes and No are wider than the building.
            var half = Vector2.Max(Object.Size / 2, new Vector2(Buttons / 2 / zoom, 0));
            return (place - half - new Vector2(0, Buttons / zoom), place + half);
        }
    }

    /// <summary>Moves the building to the nearest open ground if it doesn't fit where it is.</summary>
    public void findRoom() => Object.Position = new OpenGround(u, Object.Size, Object).Nearest(Object.Position);

    /// <summary>Ends the move of a building that isn't new. Without the player's Yes, it returns to its old place.</summary>
    public virtual void endDrag(bool confirmed)
    {
        if (!confirmed) Object.Position = origionalPos;
        resetStatus();
        Get<Building>().checkPosition();
        i.sync.setBuilding();
        i.syncLocalDB();
    }

    /// <summary>Takes back what the player hasn't confirmed: a new building, whose price is returned, or the move of an older one.</summary>
    public virtual void cancel()
    {
        if (!buildingInit)
        {
            endDrag(false);
            return;
        }
        destroyBuilding();
        i.returnPlacing();
        resetStatus();
    }

    /// <summary>Ends the move. The player can now move or buy other buildings, and the view goes back to where he left it.</summary>
    public virtual void resetStatus()
    {
        u.cityCamera.Return(Object.Destroyed ? null : surroundings);
        u.temp.Active = false;
        (isMoving, allowPopupButton, keptdowntime) = (false, true, 0);
        (u.moveLock, u.allowPopup, order.Held) = (false, true, null);
    }

    public virtual bool checkCollision() => isColliding;

    public virtual void destroyBuilding() => Object.Destroy();

    /// <summary>Takes the building out of the city for good.</summary>
    public virtual void destroyBuildingTotally()
    {
        if (string.IsNullOrEmpty(buildType)) return;
        var buildings = i.d.db["buildings"];
        if (!buildings.HasField(Building.counter(buildType, "Nr")))
        {
            xDebug.LogError("Unknow building type");
            return;
        }
        if (buildType is "Palace" or "EvolutionLab")
        {
            buildings.SetField(Building.counter(buildType, "Lv"), 0);
            buildings.SetField(Building.counter(buildType, "Nr"), 0);
        }
        else buildings[Building.counter(buildType, "Nr")].IncNumber(-1);
        buildings.RemoveField(buildingID);
        destroyBuilding();
        i.sync.setBuilding();
        i.syncLocalDB();
        xDebug.Log(buildingID + "已经摧毁。");
    }

    private Vector3 onLand(Vector3 place)
    {
        place = u.ctlBackLayer.keepOnLand(place, Object.Size);
        return new Vector3(MathF.Floor(place.X), MathF.Floor(place.Y), MathF.Floor(place.Z));
    }

    private DepthOrder order => u.buildingUIRoot.Get<DepthOrder>();

    private Vector3 onGround(PointerEvent pointer) => u.buildingCamera.ScreenToWorld(new Vector3(pointer.Position, 0));

    private void playSelected()
    {
        switch (buildType)
        {
            case "Palace" or "EvolutionLab" or "ForeignMinistry": u.ctlAudio.selCheer(); break;
            case "Bank" or "Treasury" or "Factory" or "Warehouse": u.ctlAudio.selGate(); break;
            case "Barrack" or "Camp": u.ctlAudio.selBarrack(); break;
            case "BlackSuite" or "Cemetery": u.ctlAudio.selFortress(); break;
            default: u.ctlAudio.selDrum(); break;
        }
    }
}
