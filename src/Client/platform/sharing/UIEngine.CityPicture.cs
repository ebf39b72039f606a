using System.Numerics;
using Quorvel.Engine;
using SkiaSharp;

namespace Quorvel.Client;

/// <summary>Takes pictures of the city, so that the player can show them to others.</summary>
public partial class UIEngine
{
    private const int PictureWidth = 1440, PictureHeight = 960;

    /// <summary>A mark with the player's name, for the corner of each picture. While no picture is being taken, it is out of every camera's view.</summary>
    [Scene] public SceneObject postmark;
    [Scene] public Text postmarkName;

    /// <summary>A picture of the whole city, marked with the player's name. It includes the parts of the city that the window doesn't show.</summary>
    public virtual SKImage photographCity() => expose((camera, middle, zoom, width, height) =>
    {
        postmarkName.AwaitFonts();
        return Stage.Photograph(camera, middle, zoom, width, height);
    });

    /// <summary>Prepares the next picture, so that it can be taken without delay. Call this while the player is still deciding whether to share one.</summary>
    public virtual void preparePhotograph() => expose(Stage.PreparePhotograph);

    private T expose<T>(Func<Camera, Vector2, float, int, int, T> camera)
    {
        const float Ratio = (float)PictureWidth / PictureHeight, Least = 840, Edge = 60, Margin = 24, PostmarkScale = 2;
        var (land, low, high) = (ctlBackLayer.Object.Size / 2, default(Vector2), default(Vector2));
        foreach (var building in buildingUIRoot.Children)
        {
            var (place, half) = (new Vector2(building.Position.X, building.Position.Y), building.Size / 2);
            (low, high) = (Vector2.Min(low, place - half), Vector2.Max(high, place + half));
        }
        var wanted = high - low + new Vector2(2 * Edge);
        var width = Math.Min(Math.Max(Least, Math.Max(wanted.X, wanted.Y * Ratio)), 2 * Math.Min(land.X, land.Y * Ratio));
        var frame = new Vector2(width, width / Ratio) / 2;
        var middle = Vector2.Clamp((low + high) / 2, frame - land, land - frame);
        var zoom = PictureWidth / width;

        postmarkName.Value = i.d.username;
        var (parked, corner) = (postmark.Position, middle - frame + (postmark.Size * PostmarkScale / 2 + new Vector2(Margin)) / zoom);
        (postmark.LocalScale, postmark.Position) = (new Vector3(PostmarkScale / zoom, PostmarkScale / zoom, 1), new Vector3(corner, 0));
        var picture = camera(buildingCamera, middle, zoom, PictureWidth, PictureHeight);
        postmark.Position = parked;
        return picture;
    }
}
