using SkiaSharp;

namespace Quorvel.Engine;

/// <summary>Finds texts that hardly stand out from their background.</summary>
public sealed partial class ScreenCheck
{
    /// <summary>
    /// Measures the contrast of the texts on the last screen that was checked, which must still be open. Texts that are disabled or pale on
    /// purpose need less contrast. Where the background changes behind a text, the part with the least contrast counts.
    /// </summary>
    public void CheckContrast()
    {
        Graphic[] above = [.. texts.Select(static shown => shown.Text), .. passing];
        foreach (var graphic in above) graphic.Enabled = false;
        using var picture = new SKBitmap(stage.View.PixelWidth, stage.View.PixelHeight);
        using (var canvas = new SKCanvas(picture)) stage.Draw(canvas);
        foreach (var graphic in above) graphic.Enabled = true;
        var (grounds, part) = (picture.Pixels, new List<SKColor>());
        foreach (var (text, box) in texts)
        {
            var least = text.Alpha < 1 || text.Object.GetInParents<Control>() is { Interactable: false } ? Contrast.Legible : Contrast.Readable;
            var found = GroundsOf(box).SelectMany(ground => text.Inks.Select(ink => Contrast.Of(Over(ink, ground), ground))).DefaultIfEmpty(least).Min();
            if (found < least)
                Add(text.Object, "style", $"\"{text.Value}\" hardly stands out from its background: its contrast is {found:0.0}, it needs {least:0.0}");
        }

        // The text is compared with the median color of each part of its box, so the shine on a button's edge or a line through a price doesn't matter.
        IEnumerable<SKColor> GroundsOf(SKRect box)
        {
            var scale = stage.View.Scale;
            var (left, right, top, bottom) = ((int)(box.Left * scale), (int)(box.Right * scale), (int)((stage.View.Height - box.Bottom) * scale), (int)((stage.View.Height - box.Top) * scale));
            var parts = Math.Max(1, (right - left) / Math.Max(1, bottom - top));
            for (var at = 0; at < parts; at++)
                yield return Middle(left + (right - left) * at / parts, left + (right - left) * (at + 1) / parts, top, bottom);
        }

        SKColor Middle(int left, int right, int top, int bottom)
        {
            part.Clear();
            for (var y = Math.Max(0, top); y < Math.Min(picture.Height, bottom); y++)
                for (var x = Math.Max(0, left); x < Math.Min(picture.Width, right); x++) part.Add(grounds[y * picture.Width + x]);
            part.Sort(static (a, b) => Contrast.Luminance(a).CompareTo(Contrast.Luminance(b)));
            return part.Count == 0 ? SKColors.Black : part[part.Count / 2];
        }
    }

    private static SKColor Over(SKColor ink, SKColor ground)
    {
        return new SKColor(Mix(ink.Red, ground.Red), Mix(ink.Green, ground.Green), Mix(ink.Blue, ground.Blue));

        byte Mix(byte above, byte below) => (byte)(below + (above - below) * ink.Alpha / 255);
    }
}
