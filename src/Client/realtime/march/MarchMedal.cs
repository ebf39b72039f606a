using System.Numerics;
using Quorvel.Engine;
using SkiaSharp;

namespace Quorvel.Client;

/// <summary>
/// An army on the battle map: a medal in its owner's color that shows its strongest soldier, with a flag and the number of soldiers
/// next to it. The medal is always upright, with its tip on the road. It moves smoothly, by fractions of a pixel, but the number moves
/// by whole pixels, so that it stays sharp.
/// </summary>
public sealed class MarchMedal : GameBehaviour
{
    private const float Middle = 24, Radius = 18, Tip = 50, PillHeight = 20, RowHeight = 22;

    /// <summary>The zoom below which the medal is drawn smaller, and the factor by which its size is then multiplied.</summary>
    private const float Far = 0.46f, Small = 0.7f;

    private static readonly SKSamplingOptions Smooth = new(SKFilterMode.Linear);
    private static readonly SKPaint plain = new(), pill = new() { IsAntialias = true, Color = new SKColor(0x16, 0x23, 0x2F, 0xE0) };

    private SKImage pin, label;

    /// <summary>Whether the pictures must be made again, because a sprite wasn't ready when they were made.</summary>
    private bool unfinished;

    private float scale;
    private string medal = "marchOther", flag = "", number = "";
    private Sprite soldier;
    private bool isBeaten;

    /// <summary>The position of the medal's tip, in the coordinates of its march.</summary>
    public Vector2 Foot { get; set; }

    /// <summary>
    /// The medal's position among armies that march together, from 0. Each further medal is drawn behind the previous ones and a little higher, so that
    /// all numbers can be read.
    /// </summary>
    public int Row { get; set; }

    internal bool IsOwn => medal == "marchOwn";

    /// <summary>The soldier on the medal.</summary>
    public Sprite Sprite { get => soldier; set => Change(ref soldier, value); }

    /// <summary>The sprite of the medal itself. It depends on the army's owner.</summary>
    public string Medal { get => medal; set => Change(ref medal, value); }

    /// <summary>Whether the army has lost a fight and is retreating.</summary>
    public bool IsBeaten { get => isBeaten; set => Change(ref isBeaten, value); }

    public string Flag { get => flag; set => Change(ref flag, value); }
    public string Number { get => number; set => Change(ref number, value); }

    public override void OnEnabled() => u.rtsMap.armies.Add(this);

    public override void OnDisabled() => u.rtsMap.armies.Remove(this);

    public override void OnDestroyed()
    {
        pin?.Dispose();
        label?.Dispose();
        pin = label = null;
    }

    /// <summary>Whether a point of the screen is on the medal, or on the flag and the number next to it.</summary>
    internal bool Covers(Vector2 point)
    {
        var camera = u.rtsMap.MidCam;
        var (foot, size) = (camera.WorldToScreen(Vector3.Transform(new Vector3(Foot, 0), Object.Parent.World)), SizeAt(camera.Zoom));
        // How far the point is from the middle of the medal, in the units of the pictures.
        var (x, y) = ((point.X - foot.X) / size, (point.Y - foot.Y) / size - (Tip - Middle) - Row * RowHeight);
        return Math.Abs(x) <= Middle && y <= Middle && y >= Middle - Tip || label is not null && x > 0 && x <= label.Width / scale && Math.Abs(y) <= PillHeight / 2;
    }

    /// <summary>Opens the window of the place to which the army marches. There, the player can call the army back.</summary>
    internal void OpenTarget()
    {
        Stage.Sound.PlayOnce("click");
        u.rtsMap.activeLocationID = Object.Parent.Get<RTSMarchAnim>().sourceData.Text("targetCity");
        u.rtsMap.rtsLocationMenus.infoPopup();
    }

    /// <summary>The factor by which the medal's size is multiplied. When the player has zoomed out, there is less space for each medal.</summary>
    private static float SizeAt(float zoom) => zoom < Far ? Small : 1;

    /// <param name="canvas">A canvas whose units are pixels.</param>
    /// <param name="toPixels">Converts map units, from the map's upper left corner with y pointing down, to pixels.</param>
    /// <param name="map">The map's size.</param>
    internal void Draw(SKCanvas canvas, in SKMatrix toPixels, Vector2 map)
    {
        // This canvas draws nothing: it only finds out which sprites the medal needs.
        if (canvas is SKNoDrawCanvas)
        {
            canvas.SetMatrix(SKMatrix.CreateScale(Stage.View.Scale, Stage.View.Scale));
            PaintPin(canvas);
            PaintFlag(canvas);
            canvas.SetMatrix(SKMatrix.Identity);
            return;
        }
        var wanted = Stage.View.Scale * SizeAt(toPixels.ScaleX / Stage.View.Scale);
        if (pin is null || ((unfinished || scale != wanted) && u.rtsMap.armies.MayRepaint)) MakePictures(wanted);
        var place = Vector3.Transform(new Vector3(Foot, 0), Object.Parent.World);
        var foot = toPixels.MapPoint(place.X + map.X / 2, map.Y / 2 - place.Y);
        var (x, y) = (foot.X - Middle * scale, foot.Y - (Tip + Row * RowHeight) * scale);
        var (right, top) = (MathF.Round(x + Middle * scale), MathF.Round(y + (Middle - PillHeight / 2) * scale));
        if (canvas.QuickReject(SKRect.Create(x, y, right - x + label.Width, pin.Height))) return;
        canvas.DrawImage(label, right, top, SKSamplingOptions.Default, plain);
        canvas.DrawImage(pin, x, y, Smooth, plain);
    }

    private void MakePictures(float wanted)
    {
        OnDestroyed();
        scale = wanted;
        var lacked = Stage.Sprites.Lacked;
        pin = Picture(2 * Middle, Tip + 2, PaintPin);
        using var text = new Lettering(number, Stage.Theme.Style("light").Text());
        label = Picture(Radius + text.Width + 36, PillHeight, canvas =>
        {
            canvas.DrawRoundRect(-PillHeight, 0, Radius + text.Width + 36 + PillHeight, PillHeight, PillHeight / 2, PillHeight / 2, pill);
            text.Draw(canvas, Radius + 28 + text.Width / 2, PillHeight / 2);
            PaintFlag(canvas);
        });
        unfinished = Stage.Sprites.Lacked != lacked;
    }

    private SKImage Picture(float width, float height, Action<SKCanvas> paint)
    {
        using var surface = SKSurface.Create(new SKImageInfo((int)MathF.Ceiling(width * scale), (int)MathF.Ceiling(height * scale)));
        surface.Canvas.Scale(scale);
        paint(surface.Canvas);
        return surface.Snapshot();
    }

    private void PaintPin(SKCanvas canvas)
    {
        Stage.Sprites.Get(medal).Draw(canvas, SKRect.Create(Middle - 20, Middle - 20, 40, 48), SKColors.White);
        soldier?.Draw(canvas, SKRect.Create(Middle - 12, Middle - 12, 24, 24), SKColors.White);
        if (isBeaten) Stage.Sprites.Get("mapBeaten").Draw(canvas, SKRect.Create(0, 0, 20, 20), SKColors.White);
    }

    private void PaintFlag(SKCanvas canvas)
    {
        if (flag != "") Stage.Sprites.Get(flag).Draw(canvas, SKRect.Create(Radius + 4, PillHeight / 2 - 6, 18, 12), SKColors.White);
    }

    private void Change<T>(ref T field, T value)
    {
        if (EqualityComparer<T>.Default.Equals(field, value)) return;
        field = value;
        OnDestroyed();
        Stage.Invalidate();
    }
}
