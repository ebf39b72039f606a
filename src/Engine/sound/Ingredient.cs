namespace Quorvel.Engine;

/// <summary>One thing that is heard in an instrument's note.</summary>
internal abstract class Ingredient(ArtNode node)
{
    /// <summary>Levels and pitches are worked out anew this often; between, levels go straight.</summary>
    protected const int Block = 32;

    protected Envelope Envelope { get; } = new(node);

    protected float Level { get; } = node.Number("level", 1);

    /// <summary>Seconds that it comes after the note's begin.</summary>
    public float Late { get; } = node.Number("late", 0);

    public virtual double Length(double hold) => Late + Envelope.Length(hold);

    /// <summary>Adds itself to what is there.</summary>
    public abstract void AddTo(Span<float> output, double pitch, double hold);
}

/// <summary>A sum of pure tones: "1 2.7 5.2" are their places above the pitch, "levels" their loudness.</summary>
internal sealed class Tone : Ingredient
{
    private readonly float[] partials;
    private readonly float[] levels;
    private readonly float damping;
    private readonly float blare;
    private readonly float[] bend;
    private readonly float[] vibrato;

    public Tone(ArtNode node) : base(node)
    {
        partials = node.Numbers("partials", 1);
        levels = node.Numbers("levels", 1);
        damping = node.Number("damping", 0.5f);
        blare = node.Number("blare", 0);
        bend = node.Numbers("bend", 0, 0.05f);
        vibrato = node.Numbers("vibrato", 0, 5);
        if (levels.Length < partials.Length) throw node.Fault("needs a level for each partial");
    }

    public override void AddTo(Span<float> output, double pitch, double hold)
    {
        for (var i = 0; i < partials.Length; i++)
            if (pitch * partials[i] < Mixer.Rate * 0.45) Add(output, pitch, hold, i);
    }

    private void Add(Span<float> output, double pitch, double hold, int partial)
    {
        // Low overtones of a struck thing ring on, high ones die away; those of a blown one come with its loudness.
        var faster = Math.Pow(partials[partial] / partials[0], damping);
        var steeper = 1 + blare * partial;
        var (sine, cosine, level) = (0.0, 1.0, 0.0);
        for (var start = 0; start < output.Length; start += Block)
        {
            var seconds = (double)start / Mixer.Rate;
            var turn = 2 * Math.PI * pitch * partials[partial] * Bent(seconds) / Mixer.Rate;
            var (turnSine, turnCosine) = Math.SinCos(turn);
            var next = Level * levels[partial] * Math.Pow(Envelope.At(seconds + (double)Block / Mixer.Rate, hold, faster), steeper);
            var step = (next - level) / Block;
            foreach (ref var sample in output[start..Math.Min(start + Block, output.Length)])
            {
                sample += (float)(sine * level);
                (sine, cosine) = (sine * turnCosine + cosine * turnSine, cosine * turnCosine - sine * turnSine);
                level += step;
            }
        }
    }

    /// <summary>"bend" starts so many semitones off and comes home within its time; "vibrato" is semitones and times a second.</summary>
    private double Bent(double seconds)
    {
        var semitones = bend[0] * Math.Exp(-4 * seconds / bend[1]);
        if (vibrato[0] != 0) semitones += vibrato[0] * Math.Sin(2 * Math.PI * vibrato[1] * seconds) * Math.Min(1, seconds * 3);
        return semitones == 0 ? 1 : Math.Pow(2, semitones / 12);
    }
}

/// <summary>Breath, scrape and hit: noise between two frequencies.</summary>
internal sealed class Hiss(ArtNode node) : Ingredient(node)
{
    private readonly float from = node.Number("from", 200);
    private readonly float to = node.Number("to", 4000);

    public override void AddTo(Span<float> output, double pitch, double hold)
    {
        var (high, low) = (new Filter(from), new Filter(to));
        var random = 0x9E3779B9u;
        var level = 0.0;
        for (var start = 0; start < output.Length; start += Block)
        {
            var next = Level * Envelope.At((double)(start + Block) / Mixer.Rate, hold);
            var step = (next - level) / Block;
            foreach (ref var sample in output[start..Math.Min(start + Block, output.Length)])
            {
                random ^= random << 13;
                random ^= random >> 17;
                random ^= random << 5;
                var white = (int)random / (double)int.MaxValue;
                sample += (float)(level * low.Below(white - high.Below(white)));
                level += step;
            }
        }
    }

    /// <summary>Lets through what is lower than its frequency.</summary>
    private struct Filter(double frequency)
    {
        private readonly double share = 1 - Math.Exp(-2 * Math.PI * Math.Min(frequency, Mixer.Rate * 0.45) / Mixer.Rate);
        private double first;
        private double second;

        public double Below(double sample)
        {
            first += share * (sample - first);
            second += share * (first - second);
            return second;
        }
    }
}
