/*
 * Records the missile's map position at intervals and paints those points as smoke beneath its
 * sprite. OnDisplayFrame fills a ring buffer, which Draw reads from oldest to newest. OnEnabled
 * must run before Draw, because it finds the camera that both smoke and missile are placed with.
 */
using System.Numerics;
using Quorvel.Engine;
using SkiaSharp;

namespace Quorvel.Client;

/// <summary>A missile seen from above. It points along its path, looks shorter the more steeply it falls, and leaves a trail of smoke.</summary>
public sealed class MissileBody : Graphic
{
    private const int Puffs = 24;

    /// <summary>Seconds from one puff of smoke to the next.</summary>
    private const float Gap = 0.045f;

    private readonly Vector2[] puffs = new Vector2[Puffs];
    private Sprite body, smoke;
    private Camera camera;
    private float wait;
    /// <summary>
    /// Counts past 24; the remainder by Puffs gives the slot, so puff 24 overwrites slot 0.
    /// </summary>
    private int count;

    public MissileBody() => BlocksPointer = false;

    /// <summary>
    /// Once body holds a sprite, a new name has no effect.
    /// </summary>
    public string SpriteName { get; set; } = "none";

    public override void OnEnabled()
    {
        camera = Object.GetInParents<Layer>().Camera;
        count = 0;
    }

    public override void OnDisplayFrame(float seconds)
    {
        wait -= seconds * Stage.Clock.Scale;
        if (wait > 0) return;
        wait = Gap;
        puffs[count++ % Puffs] = new Vector2(Object.Position.X, Object.Position.Y);
    }

    public override void Draw(SKCanvas canvas, Vector2 size)
    {
        (body, smoke) = (body ?? Stage.Sprites.Get(SpriteName), smoke ?? Stage.Sprites.Get("smoke"));
        var scale = Stage.View.Scale;
        for (var at = Math.Max(0, count - Puffs); at < count; at++)
        {
            // The newest puff has age 1/24 and alpha 182; the oldest of 24 has age 1 and alpha 0,
            // so it fades out before being overwritten.
            var age = (count - at) / (float)Puffs;
            MoveTo(puffs[at % Puffs]);
            var half = 3 + 8 * age;
            smoke.Draw(canvas, new SKRect(-half, -half, half, half), SKColors.White.WithAlpha((byte)(190 * (1 - age))));
        }
        var way = Object.Forward;
        MoveTo(new Vector2(Object.Position.X, Object.Position.Y));
        // Negated because y points up on the map but down on the canvas.
        canvas.RotateRadians(-MathF.Atan2(way.Y, way.X));
        canvas.Scale(Math.Max(0.35f, MathF.Sqrt(way.X * way.X + way.Y * way.Y)), 1);
        body.Draw(canvas, new SKRect(-body.Width / 2, -body.Height / 2, body.Width / 2, body.Height / 2), SKColors.White);

        void MoveTo(Vector2 place)
        {
            var at = camera.WorldToScreen(new Vector3(place, 0));
            // Replaces the whole matrix, so no earlier transform carries over.
            canvas.SetMatrix(SKMatrix.CreateScaleTranslation(scale, scale, at.X * scale, (Stage.View.Height - at.Y) * scale));
        }
    }
}
