using System.Numerics;
using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>
/// Finds out which buildings have space for their names. In a large city, or when the view is zoomed out, a building shows only its level if
/// its name would cover a neighbor's roof or name. While a building works, words next to its countdown say what it is doing, but only if they
/// cover no neighbor's name or countdown. All of this is checked again when a building or the zoom has changed.
/// </summary>
public class RoomForNames : GameBehaviour
{
    private readonly List<CtlBuildingAnimation> standing = [];
    private int plan;

    public override void OnFrame()
    {
        if (!Stage.Clock.IsCalmFrame) return;
        standing.Clear();
        var now = new HashCode();
        now.Add(u.buildingCamera.Zoom);
        for (var at = 0; at < Object.Children.Count; at++)
        {
            var item = Object.Children[at];
            if (item.Get<CtlBuildingAnimation>() is not { isMoving: false } building) continue;
            standing.Add(building);
            now.Add(item.LocalPosition);
            now.Add(building.nameSize);
            now.Add((building.workPanel.Active, building.upgradePanel.Active));
        }
        if (plan == (plan = now.ToHashCode())) return;
        foreach (var building in standing) building.hasRoomForName = false;
        foreach (var building in standing) building.hasRoomForName = HasRoom(building);
        foreach (var building in standing) building.hasRoomForWords = HasRoomForWords(building);
    }

    private bool HasRoom(CtlBuildingAnimation building)
    {
        var name = building.namePlace;
        foreach (var other in standing)
            if (other != building && (Meet(name, other.hasRoomForName ? other.namePlace : other.levelPlace) || Meet(name, other.picturePlace))) return false;
        return true;
    }

    private bool HasRoomForWords(CtlBuildingAnimation building)
    {
        foreach (var other in standing)
            if (other != building && (Meet(building.workPlace, other.workPlace) || Meet(building.workPlace, other.namePlace))) return false;
        return true;
    }

    private static bool Meet((Vector2 Middle, Vector2 Half) one, (Vector2 Middle, Vector2 Half) other)
    {
        var (apart, reach) = (Vector2.Abs(one.Middle - other.Middle), one.Half + other.Half);
        return apart.X < reach.X && apart.Y < reach.Y;
    }
}
