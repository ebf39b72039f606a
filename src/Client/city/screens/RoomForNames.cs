using System.Numerics;
using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>
/// In a large city, a building shows its name only where the name covers neither a neighbor's roof nor a neighbor's name. Otherwise it
/// shows its level. Its work, too, is described in words only where they cover no neighbor's name or work. All this is calculated again
/// when the city or the view of it changes.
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
