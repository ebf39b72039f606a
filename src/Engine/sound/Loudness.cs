namespace Quorvel.Engine;

internal static class Loudness
{
    /// <summary>The loudness that every effect has in its loudest tenth of a second.</summary>
    private const float Effect = 0.22f;

    private const float HighestPeak = 0.9f;
    private const int Moment = Mixer.Rate / 10;

    /// <summary>
    /// Gives a sound the usual loudness of an effect, multiplied by the level. Only the sound's loudest tenth of a second is measured,
    /// since the ear takes about that long to judge loudness. Low tones aren't measured, since the ear hardly hears them.
    /// </summary>
    public static void Level(float[][] sides, float level)
    {
        var (loudest, peak) = (0.0, 0f);
        foreach (var side in sides)
        {
            var (energy, below, squares) = (0.0, 0.0, new double[Moment]);
            for (var i = 0; i < side.Length; i++)
            {
                below += 0.03 * (side[i] - below);
                var square = (side[i] - below) * (side[i] - below);
                energy += square - squares[i % Moment];
                squares[i % Moment] = square;
                loudest = Math.Max(loudest, energy);
                peak = Math.Max(peak, Math.Abs(side[i]));
            }
        }
        if (peak == 0) return;
        var gain = (float)Math.Min(level * Effect / Math.Sqrt(loudest / Moment), HighestPeak / peak);
        foreach (var side in sides)
            for (var i = 0; i < side.Length; i++) side[i] *= gain;
    }
}
