using System.Numerics;
using Quorvel.Engine;
using SkiaSharp;

namespace Quorvel.Client;

/// <summary>
/// An army on the battle map: a medal in its owner's colour with its strongest soldier, whose tip stands on the road, and beside it flag and number. It
/// always stands upright, as large at each zoom. All of it is one picture, which moves by parts of a pixel.
/// </summary>
public sealed class MarchMedal : GameBehaviour
{
    private const float Height = 56, Middle = 24, Radius = 18, Tip = 50, PillHeight = 20;

    private static readonly SKSamplingOptions Smooth = new(SKFilterMode.Linear);
    private static readonly SKPaint plain = new(), pill = new() { IsAntialias = true, Color = new SKColor(0x16, 0x23, 0x2F, 0xE0) };

    private SKImage picture;
    private float scale;
    private string medal = "marchOther", flag = "", number = "";
    private Sprite soldier;

    /// <summary>Where its tip stands, in its march's space.</summary>
    public Vector2 Foot { get; set; }

    /// <summary>The soldier on it.</summary>
    public Sprite Sprite { get => soldier; set => Change(ref soldier, value); }

    /// <summary>The medal itself, by its owner.</summary>
    public string Medal { get => medal; set => Change(ref medal, value); }

    public string Flag { get => flag; set => Change(ref flag, value); }
    public string Number { get => number; set => Change(ref number, value); }

    public override void OnEnabled() => u.rtsMap.armies.Add(this);

    public override void OnDisabled() => u.rtsMap.armies.Remove(this);

    /// <param name="toPixels">From the map's upper left corner, y down.</param>
    /// <param name="map">The map's size.</param>
    internal void Draw(SKCanvas canvas, in SKMatrix toPixels, Vector2 map)
    {
        var place = Vector3.Transform(new Vector3(Foot, 0), Object.Parent.World);
        var foot = toPixels.MapPoint(place.X + map.X / 2, map.Y / 2 - place.Y);
        // The first time it only takes down which pictures it needs.
        if (canvas is SKNoDrawCanvas)
        {
            canvas.SetMatrix(SKMatrix.CreateScale(Stage.View.Scale, Stage.View.Scale));
            Paint(canvas, null);
            return;
        }
        if (picture is null || scale != Stage.View.Scale) MakePicture();
        canvas.SetMatrix(SKMatrix.Identity);
        canvas.DrawImage(picture, foot.X - Middle * scale, foot.Y - Tip * scale, Smooth, plain);
    }

    public override void OnDestroyed()
    {
        picture?.Dispose();
        picture = null;
    }

    private void MakePicture()
    {
        picture?.Dispose();
        scale = Stage.View.Scale;
        using var text = new Lettering(number, Stage.Theme.Style("light").Text());
        var width = Middle + Radius + text.Width + 44;
        using var surface = SKSurface.Create(new SKImageInfo((int)MathF.Ceiling(width * scale), (int)MathF.Ceiling(Height * scale)));
        surface.Canvas.Scale(scale);
        Paint(surface.Canvas, text);
        picture = surface.Snapshot();
    }

    private void Paint(SKCanvas canvas, Lettering text)
    {
        if (text is not null)
        {
            canvas.DrawRoundRect(Middle, Middle - PillHeight / 2, Radius + text.Width + 36, PillHeight, PillHeight / 2, PillHeight / 2, pill);
            text.Draw(canvas, Middle + Radius + 28 + text.Width / 2, Middle);
        }
        if (flag != "") Stage.Sprites.Get(flag).Draw(canvas, SKRect.Create(Middle + Radius + 4, Middle - 6, 18, 12), SKColors.White);
        Stage.Sprites.Get(medal).Draw(canvas, SKRect.Create(Middle - 20, Middle - 20, 40, 48), SKColors.White);
        soldier?.Draw(canvas, SKRect.Create(Middle - 12, Middle - 12, 24, 24), SKColors.White);
    }

    private void Change<T>(ref T field, T value)
    {
        if (EqualityComparer<T>.Default.Equals(field, value)) return;
        field = value;
        OnDestroyed();
        Stage.Invalidate();
    }
}
