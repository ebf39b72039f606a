using System.Numerics;
using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>Finds a free place for a building of the given size. The guide uses it, too, so a building ends up where the guide has pointed.</summary>
/// <param name="building">The building that is being placed; null before it has been added to the city.</param>
internal readonly struct OpenGround(UIEngine u, Vector2 size, SceneObject building = null)
{
    private const float Step = 20;

    /// <summary>The gap to the neighbors' plots, for names and roofs. It is kept as long as the city has enough space.</summary>
    private static readonly Vector2 Apart = new(24, 44);

    /// <summary>The size of the plot on which the building stands. The roof may extend beyond the plot.</summary>
    public Vector2 Plot => size * new Vector2(0.84f, 0.5f);

    /// <summary>The distance from the middle of the building's picture to the middle of its plot.</summary>
    public Vector2 PlotOffset => new(0, -0.22f * size.Y);

    /// <summary>Whether the place is far enough from all other buildings, and neither on a road nor in the river.</summary>
    public bool IsOpen(Vector3 place) => IsFree(place, Apart) && !IsOnRoad(place);

    /// <summary>The nearest place with enough space for the building. Only a full city offers a place close to other buildings, or even on a road.</summary>
    public Vector3 Nearest(Vector3 from) =>
        IsOpen(from) ? from
        : Seek(from, Apart, leavesRoads: true, hidesNothing: true) ?? Seek(from, Apart, leavesRoads: true) ?? Seek(from, default, leavesRoads: true)
        ?? (IsFree(from, default) ? from : Seek(from, default, leavesRoads: false) ?? from);

    private Vector3? Seek(Vector3 from, Vector2 apart, bool leavesRoads, bool hidesNothing = false)
    {
        var rings = (int)(u.ctlBackLayer.Object.Width / Step);
        for (var ring = 1; ring < rings; ring++)
            for (var at = 0; at < 6 * ring; at++)
            {
                var (sin, cos) = MathF.SinCos(MathF.Tau * at / (6 * ring));
                var place = u.ctlBackLayer.propose(from + new Vector3(cos, sin, 0) * ring * Step, size);
                place = new Vector3(MathF.Floor(place.X), MathF.Floor(place.Y), MathF.Floor(place.Z));
                if (!(hidesNothing && Hides(place)) && IsFree(place, apart) && !(leavesRoads && IsOnRoad(place))) return place;
            }
        return null;
    }

    /// <summary>The river is checked separately, because it is on the land's layer.</summary>
    private bool IsFree(Vector3 place, Vector2 apart) => IsFree(u.buildingUIRoot, place, apart) && IsFree(u.ctlBackLayer.Object.Parent, place, apart);

    private bool IsFree(SceneObject layer, Vector3 place, Vector2 apart)
    {
        var (middle, half, things) = (new Vector2(place.X, place.Y) + PlotOffset, Plot / 2 + apart, layer.Children);
        for (var at = 0; at < things.Count; at++)
            if (things[at] != building && things[at].Get<OverlapBox>()?.Reaches(middle, half) == true) return false;
        return true;
    }

    /// <summary>Whether this building and another one would cover each other's pictures or names.</summary>
    private bool Hides(Vector3 place)
    {
        var things = u.buildingUIRoot.Children;
        for (var at = 0; at < things.Count; at++)
        {
            var (other, half) = (things[at], (things[at].Size + size) / 2);
            if (other != building && MathF.Abs(other.Position.X - place.X) < half.X && MathF.Abs(other.Position.Y - place.Y) < half.Y && other.Get<CtlBuildingAnimation>() is not null) return true;
        }
        return false;
    }

    private bool IsOnRoad(Vector3 place) => u.ctlBackLayer.isOnRoad(new Vector2(place.X, place.Y) + PlotOffset, Plot);
}
