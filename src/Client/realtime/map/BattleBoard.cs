using System.Numerics;
using Quorvel.Engine;
using SkiaSharp;

namespace Quorvel.Client;

/// <summary>
/// The picture of the battle map. When the player stops zooming, the map is painted at exactly the scale that he has chosen, because copying
/// pictures takes a fraction of the time that stretching them does. Until the new pictures are painted, the previous ones are stretched.
/// </summary>
public sealed class BattleBoard : Graphic
{
    /// <summary>How many seconds the scale must stay the same before pictures are painted for it.</summary>
    private const float Rest = 0.1f;

    /// <summary>The scale of a coarse picture of the whole map. It is shown wherever the exact picture isn't painted yet.</summary>
    private const float Coarse = 0.25f;

    /// <summary>How many seconds the map takes to fade in from the sea's color, if it wasn't painted before the player entered it.</summary>
    private const float Dawn = 0.4f;

    private static readonly SKColor Sea = new(0x2F, 0x78, 0xA2);

    private readonly BoardPictures coarse = new(Coarse);
    private BoardPictures shown, next;
    private Camera camera;
    private float wanted, rested, dawned;
    private bool whole;

    public override void OnEnabled()
    {
        camera = Object.GetInParents<Layer>().Camera;
        if (PaintAhead()) dawned = 1;
    }

    /// <summary>Starts to paint the coarse picture, and returns whether it is finished. Can be called before the player enters the map.</summary>
    public bool PaintAhead() => HasTime && coarse.Ready(SKRect.Create(BoardLand.Width, BoardLand.Height));

    public override void OnDisplayFrame(float seconds)
    {
        if (!HasTime) return;
        var scale = camera.Zoom * Stage.View.Scale;
        rested = scale == wanted ? rested + seconds : 0;
        wanted = scale;
        if (shown is null) shown = new BoardPictures(scale);
        else if (scale == shown.Scale)
        {
            next?.Dispose();
            next = null;
        }
        else if (rested >= Rest && next?.Scale != scale)
        {
            next?.Dispose();
            next = new BoardPictures(scale);
        }
        var view = View;
        if (next is not null && next.Ready(view))
        {
            shown.Dispose();
            (shown, next, whole) = (next, null, false);
        }
        // Unless the player is zooming, what lies around the visible part is painted in advance.
        var ready = next is not null || shown.Ready(view);
        if (next is null && ready && scale == shown.Scale) shown.Ready(Around(view));
        shown.Keep(Around(view));
        if (dawned < 1 && (ready || PaintAhead()))
        {
            dawned = Math.Min(1, dawned + Math.Min(seconds, 0.05f) / Dawn);
            Redraw();
        }
        if (ready == whole) return;
        whole = ready;
        Redraw();
    }

    public override void Draw(SKCanvas canvas, Vector2 size)
    {
        canvas.DrawColor(Sea);
        if (!HasTime && canvas is not SKNoDrawCanvas) PaintNow();
        if (shown is null) return;
        if (!HasTime || dawned > 0) shown.Draw(canvas, View, coarse);
        if (HasTime && dawned < 1) canvas.DrawColor(Sea.WithAlpha((byte)(255 * (1 - dawned))), SKBlendMode.SrcOver);
    }

    public override void OnDestroyed()
    {
        shown?.Dispose();
        next?.Dispose();
        coarse.Dispose();
        shown = next = null;
    }

    /// <summary>The visible part of the map, in the map's units from its upper left corner.</summary>
    private SKRect View
    {
        get
        {
            var (eye, half) = (camera.Object.Position, new Vector2(Stage.View.Width, Stage.View.Height) / 2 / camera.Zoom);
            var (x, y) = (BoardLand.Width / 2 + eye.X, BoardLand.Height / 2 - eye.Y);
            return new SKRect(x - half.X, y - half.Y, x + half.X, y + half.Y);
        }
    }

    private static SKRect Around(SKRect view)
    {
        view.Inflate(view.Width / 3, view.Height / 3);
        return view;
    }

    /// <summary>Whether pictures can be painted in the background. In tests they can't, so they are painted when the map is drawn.</summary>
    private bool HasTime => Stage.Sprites.Improved is not null;

    private void PaintNow()
    {
        var scale = camera.Zoom * Stage.View.Scale;
        if (shown?.Scale != scale)
        {
            shown?.Dispose();
            shown = new BoardPictures(scale);
        }
        if (!shown.Ready(View)) shown.Finish();
    }
}
