using System.Numerics;
using SkiaSharp;

namespace Quorvel.Engine;

/// <summary>Small sprites thrown from the object's place, such as dust, sparks or coins. Lengths are in the object's own units, and y points up.</summary>
public sealed class Particles : Graphic
{
    private struct Grain
    {
        public Vector2 Position, Velocity;
        public float Age, Life, Size, Turn, Spin;
    }

    private Grain[] grains = [];
    private int alive;
    private float due;
    private float elapsed;
    private Sprite? sprite;

    public Particles() => BlocksPointer = false;

    public string SpriteName { get; set; } = "none";

    /// <summary>The most particles that are shown at the same time.</summary>
    public int Limit { get; set; } = 60;

    /// <summary>How many particles are thrown at once when the behavior is enabled.</summary>
    public int Burst { get; set; }

    /// <summary>How many particles are thrown each second, for as long as <see cref="Duration"/> says.</summary>
    public float Rate { get; set; }

    /// <summary>For how many seconds particles are thrown. 0 means forever.</summary>
    public float Duration { get; set; }

    public float Life { get; set; } = 1;

    /// <summary>In degrees, where 90 is up.</summary>
    public float Direction { get; set; } = 90;

    /// <summary>How many degrees particles may deviate from the direction, to either side.</summary>
    public float Spread { get; set; } = 180;

    public float Speed { get; set; } = 60;

    public Vector2 Gravity { get; set; }

    /// <summary>The radius of the area in which the particles start.</summary>
    public float Radius { get; set; }

    public float StartSize { get; set; } = 12;

    public float EndSize { get; set; } = 4;

    /// <summary>The fastest that a particle can turn in either direction, in degrees per second.</summary>
    public float Spin { get; set; }

    public int Alive => alive;

    /// <summary>True when neither these particles nor those of the object's descendants have anything left to show.</summary>
    public bool Spent
    {
        get
        {
            if (alive > 0 || Throwing) return false;
            return ChildrenSpent(Object);
        }
    }

    /// <summary>
    /// True if the object never stops throwing particles, like a chimney that smokes. Such particles move slowly, so they are drawn in only
    /// some of the frames, and the window may rest in between.
    /// </summary>
    private bool IsCalm => Duration <= 0 && Rate > 0;

    private bool Throwing => Running && Rate > 0 && (Duration <= 0 || elapsed < Duration);

    public override void OnEnabled()
    {
        if (grains.Length != Limit) grains = new Grain[Limit];
        (alive, due, elapsed) = (0, 0, 0);
        Throw((int)MathF.Ceiling(Fewer(Burst)));
    }

    public void Throw(int count)
    {
        for (; count > 0 && alive < grains.Length; count--)
        {
            var angle = float.DegreesToRadians(Direction + Spread * (Draw() * 2 - 1));
            var from = Draw() * MathF.Tau;
            grains[alive++] = new Grain
            {
                Position = new Vector2(MathF.Cos(from), MathF.Sin(from)) * Radius * Draw(),
                Velocity = new Vector2(MathF.Cos(angle), MathF.Sin(angle)) * Speed * (0.6f + 0.8f * Draw()),
                Life = Life * (0.7f + 0.6f * Draw()),
                Size = 0.8f + 0.4f * Draw(),
                Turn = Spin == 0 ? 0 : Draw() * 360,
                Spin = Spin * (Draw() * 2 - 1),
            };
        }
        Redraw();
    }

    public override void OnDisplayFrame(float seconds)
    {
        if (!IsCalm) Move(seconds * Stage.Clock.Scale);
    }

    public override void OnLateFrame()
    {
        if (IsCalm && Stage.Clock.IsCalmFrame) Move(Stage.Clock.CalmPause * Stage.Clock.Step);
    }

    private void Move(float seconds)
    {
        if (Throwing)
        {
            elapsed += seconds;
            due += Fewer(Rate) * seconds;
            var now = (int)due;
            due -= now;
            Throw(now);
        }
        if (alive == 0) return;
        for (var i = 0; i < alive; i++)
        {
            ref var grain = ref grains[i];
            grain.Age += seconds;
            if (grain.Age >= grain.Life)
            {
                grains[i--] = grains[--alive];
                continue;
            }
            grain.Velocity += Gravity * seconds;
            grain.Position += grain.Velocity * seconds;
            grain.Turn += grain.Spin * seconds;
        }
        Redraw();
    }

    public override SKRect Area(Vector2 size)
    {
        if (alive == 0) return SKRect.Empty;
        var (least, most) = (new Vector2(float.MaxValue), new Vector2(float.MinValue));
        foreach (ref readonly var grain in grains.AsSpan(0, alive)) (least, most) = (Vector2.Min(least, grain.Position), Vector2.Max(most, grain.Position));
        // The corners of a turned particle are farther from its middle than half of its size.
        var half = Math.Max(StartSize, EndSize) * 1.2f;
        return new SKRect(size.X / 2 + least.X - half, size.Y / 2 - most.Y - half, size.X / 2 + most.X + half, size.Y / 2 - least.Y + half);
    }

    public override void Draw(SKCanvas canvas, Vector2 size)
    {
        if (sprite?.Name != SpriteName) sprite = Stage.Sprites.Get(SpriteName);
        var rest = canvas.TotalMatrix;
        for (var i = 0; i < alive; i++)
        {
            ref var grain = ref grains[i];
            var age = grain.Age / grain.Life;
            var half = float.Lerp(StartSize, EndSize, age) * grain.Size / 2;
            canvas.SetMatrix(rest);
            canvas.Translate(size.X / 2 + grain.Position.X, size.Y / 2 - grain.Position.Y);
            if (grain.Turn != 0) canvas.RotateDegrees(-grain.Turn);
            var tint = (SKColor)Color;
            sprite.Draw(canvas, new SKRect(-half, -half, half, half), tint.WithAlpha((byte)(tint.Alpha * (1 - age))));
        }
        canvas.SetMatrix(rest);
    }

    /// <summary>Adjusts a number of particles to the quality of the graphics: fewer below the usual quality, and more above it.</summary>
    private float Fewer(float count) => count * (Stage.Platform.Quality + 1) / (IPlatform.UsualQuality + 1);

    private float Draw() => Stage.Random.NextSingle();

    private static bool ChildrenSpent(SceneObject parent)
    {
        foreach (var child in parent.Children)
        {
            if (child.Get<Particles>() is { } below ? !below.Spent : !ChildrenSpent(child)) return false;
        }
        return true;
    }
}
