using System.Numerics;
using SkiaSharp;

namespace Quorvel.Engine;

/// <summary>Draws the layers in their order. To find the object at a screen point, it goes through them backward.</summary>
public sealed partial class Stage
{
    /// <summary>How far an object's glow or shadow may reach beyond the object's box.</summary>
    internal const float ShadowReach = 64;

    private readonly List<Layer> layers = [];

    /// <summary>How many objects have <see cref="SceneObject.Covered"/> set.</summary>
    internal int Covers { get; set; }

    private readonly DrawPlan plan = new(compares: true);
    private Backdrop? backdrop;
    private bool appeared;

    /// <summary>The size in pixels of what is being drawn.</summary>
    private Vector2 canvasSize;

    public IReadOnlyList<Layer> Layers => layers;

    internal void AddLayer(Layer layer)
    {
        layers.Add(layer);
        SortLayers();
    }

    internal void RemoveLayer(Layer layer)
    {
        layers.Remove(layer);
        Invalidate();
    }

    internal void SortLayers()
    {
        for (var i = 1; i < layers.Count; i++)
            for (var at = i; at > 0 && layers[at - 1].Order > layers[at].Order; at--)
                (layers[at - 1], layers[at]) = (layers[at], layers[at - 1]);
        Invalidate();
    }

    /// <summary>Call this when an object becomes visible, because its pictures may still have to be made.</summary>
    internal void Appeared()
    {
        appeared = true;
        Change();
    }

    /// <summary>Draws everything on a canvas of the view's pixel size.</summary>
    public void Draw(SKCanvas canvas)
    {
        PlanPicture(out _);
        plan.Draw(canvas, SKRectI.Create(View.PixelWidth, View.PixelHeight));
    }

    /// <summary>Draws only the parts that have changed, on a canvas that still shows what was drawn last time. Returns these parts.</summary>
    public ReadOnlySpan<SKRectI> DrawChanges(SKCanvas canvas)
    {
        PlanPicture(out var whole);
        var size = new SKSizeI(View.PixelWidth, View.PixelHeight);
        if (backdrop?.Size != size)
        {
            backdrop?.Dispose();
            backdrop = new Backdrop(size);
            whole = true;
        }
        if (whole) plan.ChangeAll();
        foreach (var place in plan.ChangedBehind.All)
        {
            var before = Begin(backdrop.Canvas, place);
            backdrop.Canvas.Clear(SKColors.Black);
            plan.DrawBehind(backdrop.Canvas, place);
            backdrop.Canvas.RestoreToCount(before);
        }
        foreach (var place in plan.Changed.All)
        {
            var before = Begin(canvas, place);
            canvas.DrawImage(backdrop.Image, 0, 0, SKSamplingOptions.Default);
            plan.DrawFront(canvas, place);
            canvas.RestoreToCount(before);
        }
        return plan.Changed.All;
    }

    private static int Begin(SKCanvas canvas, SKRectI place)
    {
        var before = canvas.Save();
        canvas.ClipRect(place);
        return before;
    }

    /// <summary>Returns a picture of what a camera would show over the given place, at the given zoom and in the given size.</summary>
    public SKImage Photograph(Camera camera, Vector2 middle, float zoom, int width, int height)
    {
        using var surface = SKSurface.Create(new SKImageInfo(width, height, SKColorType.Rgba8888, SKAlphaType.Premul));
        using var nowhere = new SKNoDrawCanvas(width, height);
        Sprites.PrepareFor(() => Expose(nowhere, camera, middle, zoom, width, height));
        Expose(surface.Canvas, camera, middle, zoom, width, height);
        return surface.Snapshot();
    }

    /// <summary>Starts making the sprites that a photograph needs, so that <see cref="Photograph"/> doesn't have to wait for them.</summary>
    public Task PreparePhotograph(Camera camera, Vector2 middle, float zoom, int width, int height)
    {
        using var nowhere = new SKNoDrawCanvas(width, height);
        return Sprites.PrepareAheadOf(() => Expose(nowhere, camera, middle, zoom, width, height));
    }

    private void Expose(SKCanvas canvas, Camera camera, Vector2 middle, float zoom, int width, int height)
    {
        Arrange();
        canvasSize = new Vector2(width, height);
        var toPixels = new Matrix3x2(zoom, 0, 0, -zoom, width / 2f - middle.X * zoom, height / 2f + middle.Y * zoom);
        var photograph = new DrawPlan(compares: false);
        photograph.Begin(width, height);
        foreach (var layer in layers)
            if (layer.Camera == camera) Plan(photograph, layer.Object, toPixels);
        photograph.Draw(canvas, SKRectI.Create(width, height));
    }

    /// <param name="whole">True when everything has to be redrawn.</param>
    private void PlanPicture(out bool whole)
    {
        Sprites.ShowImproved();
        Sprites.BeginDrawing();
        Arrange();
        var scale = View.Scale;
        canvasSize = new Vector2(View.PixelWidth, View.PixelHeight);
        var toPixels = new Matrix3x2(scale, 0, 0, -scale, 0, View.Height * scale);
        plan.Begin(View.PixelWidth, View.PixelHeight);
        foreach (var layer in layers)
            if (!layer.Object.IsBehind) Plan(plan, layer.Object, layer.WorldToScreen() * toPixels);
        plan.End();
        if (appeared) MakePictures();
        whole = allChanged;
        changed = allChanged = false;
    }

    private void MakePictures()
    {
        appeared = false;
        using var nowhere = new SKNoDrawCanvas(View.PixelWidth, View.PixelHeight);
        Sprites.PrepareFor(() => plan.Draw(nowhere, SKRectI.Create(View.PixelWidth, View.PixelHeight)));
    }

    private void Plan(DrawPlan to, SceneObject item, in Matrix3x2 toPixels)
    {
        var (frames, placed, matrix) = (0, false, default(SKMatrix));
        for (var i = 0; i < item.Behaviours.Count; i++)
        {
            var behaviour = item.Behaviours[i];
            if (behaviour is IFrame) frames++;
            else if (behaviour is Foreground) to.BeginFront();
            else if (behaviour is Graphic { Enabled: true } graphic && graphic.Color.Alpha > 0)
            {
                if (!placed) (placed, matrix) = (true, ToCanvas(item, toPixels));
                if (Visible(matrix, item.Size)) to.Show(graphic, matrix);
            }
        }
        if (item.Children.Count == 0) return;
        if (frames > 0) PlanFrame(to, item, toPixels, 0);
        else PlanChildren(to, item, toPixels);
    }

    /// <summary>Plans the frames of an object, one inside the other, with its children in the innermost.</summary>
    private void PlanFrame(DrawPlan to, SceneObject item, in Matrix3x2 toPixels, int from)
    {
        for (var i = from; i < item.Behaviours.Count; i++)
        {
            if (item.Behaviours[i] is not (IFrame and Behaviour { Enabled: true } frame)) continue;
            var opened = to.Open(frame, ToCanvas(item, toPixels));
            PlanFrame(to, item, toPixels, i + 1);
            to.Close(opened);
            return;
        }
        PlanChildren(to, item, toPixels);
    }

    private void PlanChildren(DrawPlan to, SceneObject item, in Matrix3x2 toPixels)
    {
        var childPixels = item.Sunk == 0 ? toPixels : Matrix3x2.CreateTranslation(0, -item.Sunk) * toPixels;
        for (var i = 0; i < item.Children.Count; i++)
        {
            var child = item.Children[i];
            if (child == fading && !child.ActiveInScene) PlanFading(to, childPixels);
            else if ((child.ActiveInScene || (inFading && child.Active)) && !child.Covered && !child.IsLayer && item.Viewer?.Misses(child) != true) Plan(to, child, childPixels);
        }
    }

    /// <summary>
    /// Converts the box's own coordinates (from the upper left corner, y down) to device pixels. Boxes that aren't rotated are moved to
    /// whole pixels, which keeps them sharp.
    /// </summary>
    private static SKMatrix ToCanvas(SceneObject item, in Matrix3x2 toPixels)
    {
        ref readonly var world = ref item.World;
        var flat = new Matrix3x2(world.M11, world.M12, world.M21, world.M22, world.M41, world.M42) * toPixels;
        var corner = Vector2.Transform(new Vector2(-item.Pivot.X * item.Width, (1 - item.Pivot.Y) * item.Height), flat);
        if (flat.M12 == 0 && flat.M21 == 0) corner = new Vector2(MathF.Round(corner.X), MathF.Round(corner.Y));
        return new SKMatrix(flat.M11, -flat.M21, corner.X, flat.M12, -flat.M22, corner.Y, 0, 0, 1);
    }

    private bool Visible(in SKMatrix matrix, Vector2 size)
    {
        var across = new Vector2(matrix.ScaleX, matrix.SkewY) * size.X;
        var down = new Vector2(matrix.SkewX, matrix.ScaleY) * size.Y;
        var x = Math.Min(0, across.X) + Math.Min(0, down.X) + matrix.TransX;
        var y = Math.Min(0, across.Y) + Math.Min(0, down.Y) + matrix.TransY;
        var width = Math.Abs(across.X) + Math.Abs(down.X);
        var height = Math.Abs(across.Y) + Math.Abs(down.Y);
        return x < canvasSize.X + ShadowReach && y < canvasSize.Y + ShadowReach && x + width > -ShadowReach && y + height > -ShadowReach;
    }

    /// <summary>
    /// Returns the topmost object that blocks the pointer at a screen point, or null. One object can be ignored, together with its children.
    /// </summary>
    public SceneObject? At(Vector2 screenPoint, SceneObject? except = null)
    {
        Arrange();
        for (var i = layers.Count - 1; i >= 0; i--)
            if (At(layers[i].Object, screenPoint, layers[i].WorldToScreen(), except) is { } found) return found;
        return null;
    }

    private static SceneObject? At(SceneObject item, Vector2 screenPoint, in Matrix3x2 toScreen, SceneObject? except)
    {
        ref readonly var world = ref item.World;
        var flat = new Matrix3x2(world.M11, world.M12, world.M21, world.M22, world.M41, world.M42) * toScreen;
        if (!Matrix3x2.Invert(flat, out var inverse)) return null;
        var local = Vector2.Transform(screenPoint, inverse);
        var point = new Vector2(local.X + item.Pivot.X * item.Width, (1 - item.Pivot.Y) * item.Height - local.Y);
        for (var i = 0; i < item.Behaviours.Count; i++)
            if (item.Behaviours[i] is IFrame frame and Behaviour { Enabled: true } && !frame.LetsThrough(point, item.Size)) return null;
        for (var i = item.Children.Count - 1; i >= 0; i--)
        {
            var child = item.Children[i];
            if (child.ActiveInScene && child != except && !child.IsLayer && At(child, screenPoint, toScreen, except) is { } found) return found;
        }
        for (var i = 0; i < item.Behaviours.Count; i++)
            if (item.Behaviours[i] is Graphic { Enabled: true, BlocksPointer: true } graphic && graphic.Covers(point, item.Size)) return item;
        return null;
    }
}
