namespace Quorvel.Engine;

/// <summary>The soft echo of a small hall.</summary>
internal static class Room
{
    /// <summary>Seconds that it rings on.</summary>
    public const double Tail = 1.2;

    private static readonly int[] Walls = [1687, 1601, 2053, 2251, 1531, 1789];
    private static readonly int[] Corners = [347, 113];

    /// <summary>Adds the echo to a sound that ends in so much silence.</summary>
    /// <param name="wider">Makes the other ear's echo differ.</param>
    public static void AddTo(Span<float> sound, float loudness, int wider)
    {
        var echo = new float[sound.Length];
        foreach (var wall in Walls) Reflect(sound, echo, wall + wider);
        foreach (var corner in Corners) Scatter(echo, corner + wider);
        for (var i = 0; i < sound.Length; i++) sound[i] += echo[i] * loudness;
    }

    private static void Reflect(ReadOnlySpan<float> sound, Span<float> echo, int delay)
    {
        // Back to a thousandth within the tail, the high tones first.
        var keep = (float)Math.Pow(10, -3.0 * delay / (Tail * Mixer.Rate));
        var line = new float[delay];
        var dull = 0f;
        for (int i = 0, at = 0; i < sound.Length; i++)
        {
            var heard = line[at];
            dull += 0.6f * (heard - dull);
            line[at] = sound[i] + dull * keep;
            echo[i] += heard / Walls.Length;
            if (++at == delay) at = 0;
        }
    }

    private static void Scatter(Span<float> echo, int delay)
    {
        var line = new float[delay];
        for (int i = 0, at = 0; i < echo.Length; i++)
        {
            var before = line[at];
            line[at] = echo[i] + before * 0.5f;
            echo[i] = before - line[at] * 0.5f;
            if (++at == delay) at = 0;
        }
    }
}
