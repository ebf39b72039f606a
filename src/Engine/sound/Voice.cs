namespace Quorvel.Engine;

/// <summary>One sound of those that the mixer plays.</summary>
internal sealed class Voice
{
    private const float Rise = 1000f / Mixer.Rate;
    private const float Fall = 100f / Mixer.Rate;

    private float level;
    private double speed;

    public int Id { get; private set; }
    public Samples? Samples { get; private set; }

    /// <summary>The frame that it has reached.</summary>
    public double At { get; private set; }

    public float Loudness { get; set; }
    public bool Loop { get; set; }

    /// <summary>Somebody may still change or stop it.</summary>
    public bool Kept { get; private set; }

    public bool Ending { get; set; }

    public void Begin(int id, Samples samples, double speed, float loudness, bool loop, bool kept)
    {
        (Id, Samples, Loudness, Loop, Kept) = (id, samples.Begin(), loudness, loop, kept);
        (this.speed, At, level, Ending) = (speed, 0, 0, false);
    }

    public void AddTo(Span<float> output)
    {
        var goal = Ending ? 0 : Loudness;
        for (var i = 0; i + 1 < output.Length; i += 2)
        {
            if (At >= Samples!.Frames && !GoOn(level > 0 || goal > 0))
            {
                Samples = null;
                return;
            }
            level = Approach(level, goal);
            var frame = (int)At;
            var between = (float)(At - frame);
            output[i] += Sample(frame, between, 0) * level;
            output[i + 1] += Sample(frame, between, Samples.Channels - 1) * level;
            At += speed;
        }
        if (Ending && level == 0) Samples = null;
    }

    /// <summary>One step of a loudness that never jumps, so that nothing clicks.</summary>
    public static float Approach(float level, float goal) =>
        level < goal ? Math.Min(level + Rise, goal) : Math.Max(level - Fall, goal);

    private bool GoOn(bool heard)
    {
        if (!Samples!.GoOn(heard))
        {
            if (!Loop) return false;
            Samples = Samples.Begin();
        }
        At = 0;
        return true;
    }

    private float Sample(int frame, float between, int side)
    {
        var (data, at) = (Samples!.Data, frame * Samples.Channels + side);
        var sample = data[at] / (float)short.MaxValue;
        return between == 0 || at + Samples.Channels >= data.Length ? sample : sample + (data[at + Samples.Channels] / (float)short.MaxValue - sample) * between;
    }
}
