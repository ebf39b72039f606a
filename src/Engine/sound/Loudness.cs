namespace Quorvel.Engine;

internal static class Loudness
{
    /// <summary>Of an effect's loudest tenth of a second, and of a whole piece of music: the effects stand clearly above it.</summary>
    private const float Effect = 0.22f, Music = 0.07f;

    private const float HighestPeak = 0.9f;
    private const int Moment = Mixer.Rate / 10;

    /// <summary>
    /// Makes the loudest tenth of a second as loud as everybody else's, times the level; of music, the average. The ear takes about
    /// as long to judge loudness, and hardly hears low tones: so they don't count.
    /// </summary>
    public static void Level(float[][] sides, float level, bool music)
    {
        var (whole, loudest, peak) = (0.0, 0.0, 0f);
        foreach (var side in sides)
        {
            var (energy, below, squares) = (0.0, 0.0, new double[Moment]);
            for (var i = 0; i < side.Length; i++)
            {
                below += 0.03 * (side[i] - below);
                var square = (side[i] - below) * (side[i] - below);
                energy += square - squares[i % Moment];
                squares[i % Moment] = square;
                whole += square;
                loudest = Math.Max(loudest, energy);
                peak = Math.Max(peak, Math.Abs(side[i]));
            }
        }
        if (peak == 0) return;
        var wanted = music ? Music / Math.Sqrt(whole / sides.Sum(side => side.Length)) : Effect / Math.Sqrt(loudest / Moment);
        var gain = (float)Math.Min(level * wanted, HighestPeak / peak);
        foreach (var side in sides)
            for (var i = 0; i < side.Length; i++) side[i] *= gain;
    }
}
