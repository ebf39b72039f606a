/*
 * Animates pictures that travel from an object to a counter. Send queues the pieces and makes the
 * tally wait, OnDisplayFrame ages them and, when one arrives, removes it and makes the counter's
 * sign jump. Draw works out each position from the piece's age alone.
 */
using System.Numerics;
using Quorvel.Engine;
using SkiaSharp;

namespace Quorvel.Client;

/// <summary>Small pictures of goods that the player gains. They fly to the numbers on the main display that show how much he has.</summary>
public sealed class FlyingGoods : Graphic
{
    private const int Pieces = 7;
    private const float Start = 0.3f, Apart = 0.07f, Flight = 0.75f, Scatter = 70, Size = 34;

    /// <summary>
    /// Age is in seconds from take-off, and negative while the piece still waits, hidden.
    /// </summary>
    private record struct Piece(Tally To, Sprite Picture, Vector2 From, Vector2 Over, float Age);

    private readonly List<Piece> pieces = [];

    public FlyingGoods() => BlocksPointer = false;

    public bool Any => pieces.Count > 0;

    public void Send(SceneObject from, Tally to)
    {
        var (place, picture) = (Object.FromScreen(from.ScreenPoint()), to.sign.Get<Image>().Sprite);
        for (var number = 0; number < Pieces; number++)
            pieces.Add(new Piece(to, picture, place, place + new Vector2(Draw(), Draw()) * Scatter, -Start - number * Apart));
        // Counting starts as the first piece lands, after 0.3 + 0.75 = 1.05 seconds. The last
        // lands 6 * 0.07 = 0.42 seconds later.
        to.Await(Start + Flight);

        float Draw() => Stage.Random.NextSingle() * 2 - 1;
    }

    public override void OnDisplayFrame(float seconds)
    {
        if (pieces.Count == 0) return;
        // Runs backwards, so that RemoveAt doesn't shift pieces that haven't been aged yet.
        for (var at = pieces.Count - 1; at >= 0; at--)
        {
            var piece = pieces[at];
            piece.Age += seconds;
            pieces[at] = piece;
            if (piece.Age < Flight) continue;
            pieces.RemoveAt(at);
            piece.To.Jump();
            Stage.Sound.PlayOnce("coin", 0.5f);
        }
        Redraw();
    }

    /// <summary>The pictures first spread out from where they start, and then fly to their number, faster and faster.</summary>
    public override void Draw(SKCanvas canvas, Vector2 size)
    {
        foreach (var (to, picture, from, over, age) in pieces)
        {
            if (age < 0) continue;
            var t = age / Flight;
            // Slow at first: 0.5 becomes 0.25 * 1.3 = 0.325, while 1 stays 1.
            t *= t * (1.6f - 0.6f * t);
            var end = Object.FromScreen(to.sign.Object.ScreenPoint());
            var place = Vector2.Lerp(Vector2.Lerp(from, over, Math.Min(1, t * 3)), end, t);
            // Grows from half to full size in 0.125 seconds.
            var half = Size / 2 * Math.Min(1, 0.5f + age * 4);
            picture.Draw(canvas, new SKRect(place.X - half, place.Y - half, place.X + half, place.Y + half), SKColors.White);
        }
    }
}
