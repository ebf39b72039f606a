using Quorvel.Engine;
using SkiaSharp;

namespace Quorvel.Tests;

/// <summary>
/// The window draws only the places where something has changed. The result must look as if everything had been drawn, whichever screen was
/// open before and wherever the pointer moves.
/// </summary>
[Collection(ClientTrees.Name)]
public sealed class ChangedPlacesTests : IDisposable
{
    /// <summary>
    /// How much a color may differ, on a scale from 0 to 255. At the edge of a redrawn place, a stretched picture may be shifted by a fraction of
    /// a pixel.
    /// </summary>
    private const int Rounding = 16;

    private readonly TestClient client = TestClient.InCity();
    private readonly SKSurface kept = SKSurface.Create(Format), whole = SKSurface.Create(Format);

    private static SKImageInfo Format => new(960, 640);

    public void Dispose()
    {
        kept.Dispose();
        whole.Dispose();
        client.Dispose();
    }

    [Fact]
    public void Everything_that_has_changed_is_drawn_again()
    {
        var book = new LookBook(client);
        var wrong = new List<string>();
        foreach (var look in Looks.Themes.SelectMany(static theme => theme.All).DistinctBy(static look => look.Screen))
            book.Show(look, _ =>
            {
                for (var frame = 1; frame < 6; frame++)
                {
                    client.Stage.DrawChanges(kept.Canvas);
                    client.Stage.Pointer.Move(new(frame * 160, frame * 71 % 640));
                    book.Pass(1);
                }
                client.Stage.DrawChanges(kept.Canvas);
                if (Difference() is { IsEmpty: false } place) wrong.Add($"{look}: {place}");
            });
        Assert.Empty(wrong);
    }

    /// <summary>The rectangle around all pixels that differ by more than rounding.</summary>
    private SKRectI Difference()
    {
        whole.Canvas.Clear(SKColors.Black);
        client.Stage.Draw(whole.Canvas);
        using var expected = whole.PeekPixels();
        using var shown = kept.PeekPixels();
        var wanted = expected.GetPixelSpan<byte>();
        var got = shown.GetPixelSpan<byte>();
        var place = SKRectI.Empty;
        for (var at = 0; at < wanted.Length; at++)
        {
            if (Math.Abs(wanted[at] - got[at]) <= Rounding) continue;
            var pixel = SKRectI.Create(at / 4 % Format.Width, at / 4 / Format.Width, 1, 1);
            place = place.IsEmpty ? pixel : SKRectI.Union(place, pixel);
        }
        return place;
    }
}
