using System.Runtime.Intrinsics;

namespace Quorvel.Engine;

/// <summary>One of the tones and noises that make up an instrument's note.</summary>
internal abstract class Ingredient(ArtNode node)
{
    protected Envelope Envelope { get; } = new(node);

    protected float Level { get; } = node.Number("level", 1);

    public double Length(double hold) => Envelope.Length(hold);

    public abstract Ringing Begin(double pitch, double hold, float left, float right);
}

/// <summary>
/// A sum of up to eight pure tones. "partials" lists their frequencies as multiples of the note's pitch,
/// such as "1 2.7 5.2", and "levels" their loudness.
/// </summary>
internal sealed class Tone : Ingredient
{
    private readonly Vector256<float> partials;
    private readonly Vector256<float> levels;
    private readonly Vector256<float> faster;
    private readonly Vector256<float> steeper;
    private readonly bool blares;
    private readonly float[] bend;
    private readonly float[] vibrato;

    public Tone(ArtNode node) : base(node)
    {
        var places = node.Numbers("partials", 1);
        var loud = node.Numbers("levels", 1);
        if (loud.Length < places.Length || places.Length > Vector256<float>.Count) throw node.Fault("can have at most eight partials, each with a level");
        var damping = node.Number("damping", 0.5f);
        var blare = node.Number("blare", 0);
        blares = blare != 0;
        bend = node.Numbers("bend", 0, 0.05f);
        vibrato = node.Numbers("vibrato", 0, 5);
        partials = Each(i => places[i]);
        levels = Each(i => loud[i] * Level);
        // High overtones of a struck object fade sooner than low ones. High overtones of a wind instrument are heard only while it is loud.
        faster = Each(i => MathF.Pow(places[i] / places[0], damping));
        steeper = Each(i => 1 + blare * i);

        Vector256<float> Each(Func<int, float> value)
        {
            var all = new float[Vector256<float>.Count];
            for (var i = 0; i < places.Length; i++) all[i] = value(i);
            return Vector256.Create(all);
        }
    }

    public override Ringing Begin(double pitch, double hold, float left, float right) => new Sung(this, (float)pitch, (float)hold) { Left = left, Right = right };

    /// <summary>
    /// The frequency that is heard at the moment, divided by the note's pitch. "bend" holds two numbers: how many semitones above its pitch a
    /// note starts, and how many seconds it takes to reach its pitch. "vibrato" holds how far the note swings around its pitch, in semitones, and
    /// how many times a second.
    /// </summary>
    private float Bent(float seconds)
    {
        var semitones = bend[0] * MathF.Exp(-4 * seconds / bend[1]);
        if (vibrato[0] != 0) semitones += vibrato[0] * MathF.Sin(MathF.Tau * vibrato[1] * seconds) * Math.Min(1, seconds * 3);
        return MathF.Pow(2, semitones / 12);
    }

    /// <summary>Computes all partials at the same time.</summary>
    private sealed class Sung(Tone tone, float pitch, float hold) : Ringing(tone.Length(hold))
    {
        private readonly Vector256<float> turn = tone.partials * (MathF.Tau * pitch / Mixer.Rate);
        private readonly Vector256<float> levels =
            Vector256.ConditionalSelect(Vector256.LessThan(tone.partials * pitch, Vector256.Create(Mixer.Rate * 0.45f)), tone.levels, Vector256<float>.Zero);
        private readonly bool steady = tone.bend[0] == 0 && tone.vibrato[0] == 0;
        private Vector256<float> sine, cosine = Vector256<float>.One, level, turnSine, turnCosine;

        protected override void AddBlock(Span<float> left, Span<float> right, bool last)
        {
            if (!steady || turnCosine == Vector256<float>.Zero)
                (turnSine, turnCosine) = Vector256.SinCos(steady ? turn : turn * tone.Bent(Seconds - (float)Block / Mixer.Rate));
            var next = last ? Vector256<float>.Zero : levels * Loudness();
            var step = (next - level) * (1f / Block);
            // This keeps sine * sine + cosine * cosine at 1. Without it, rounding errors would add up in a long note and change its loudness.
            var whole = (Vector256.Create(3f) - sine * sine - cosine * cosine) * 0.5f;
            var (s, c, l) = (sine * whole, cosine * whole, level);
            for (var i = 0; i < Block; i++)
            {
                // This is twice as fast as a direct sum of all eight values.
                var all = s * l;
                var sample = Vector128.Sum(all.GetLower() + all.GetUpper());
                left[i] += sample * Left;
                right[i] += sample * Right;
                (s, c) = (s * turnCosine + c * turnSine, c * turnCosine - s * turnSine);
                l += step;
            }
            (sine, cosine, level) = (s, c, next);
        }

        private Vector256<float> Loudness()
        {
            var loudness = tone.Envelope.At(Seconds, hold, tone.faster);
            return tone.blares ? Vector256.Exp(tone.steeper * Vector256.Log(Vector256.Max(loudness, Vector256.Create(1e-9f)))) : loudness;
        }
    }
}

/// <summary>Noise between two frequencies, such as the sound of breath, scraping or a hit.</summary>
internal sealed class Hiss(ArtNode node) : Ingredient(node)
{
    private readonly float from = node.Number("from", 200);
    private readonly float to = node.Number("to", 4000);

    public override Ringing Begin(double pitch, double hold, float left, float right) => new Blown(this, (float)hold) { Left = left, Right = right };

    private sealed class Blown(Hiss hiss, float hold) : Ringing(hiss.Length(hold))
    {
        private Filter high = new(hiss.from), low = new(hiss.to);
        private uint random = 0x9E3779B9;
        private float level;

        protected override void AddBlock(Span<float> left, Span<float> right, bool last)
        {
            var next = last ? 0 : hiss.Level * hiss.Envelope.At(Seconds, hold, Vector256<float>.One)[0];
            var step = (next - level) / Block;
            for (var i = 0; i < Block; i++)
            {
                random ^= random << 13;
                random ^= random >> 17;
                random ^= random << 5;
                var white = (int)random / (float)int.MaxValue;
                var sample = level * low.Below(white - high.Below(white));
                left[i] += sample * Left;
                right[i] += sample * Right;
                level += step;
            }
            level = next;
        }
    }

    /// <summary>Lets through only the tones below its frequency.</summary>
    private struct Filter(float frequency)
    {
        private readonly float share = 1 - MathF.Exp(-MathF.Tau * Math.Min(frequency, Mixer.Rate * 0.45f) / Mixer.Rate);
        private float first;
        private float second;

        public float Below(float sample)
        {
            first += share * (sample - first);
            second += share * (first - second);
            return second;
        }
    }
}
