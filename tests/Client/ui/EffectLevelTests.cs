using Quorvel.Client;
using Quorvel.Engine;

namespace Quorvel.Tests;

/// <summary>Measures the loudness of the sound effects, in LUFS, over the loudest 0.4 seconds of each.</summary>
[Collection(ClientTrees.Name)]
public class EffectLevelTests
{
    private const int Moment = Mixer.Rate * 2 / 5;

    private readonly Listener listener = new();

    [Fact]
    public void A_victory_is_the_loudest_effect_and_bombs_can_be_heard_on_small_speakers()
    {
        using var client = new TestClient();
        var levels = Resources.In("Audio/Effects").Select(static file => Path.GetFileNameWithoutExtension(file)).ToDictionary(static name => name, name => Loudness(name));
        Assert.Equal("victory", levels.MaxBy(static level => level.Value).Key);
        // Opening a window or pressing a building must be quieter than a victory.
        Assert.All(["battleOpen", "open", "sel_cheer", "click"], name => Assert.True(levels[name] < levels["victory"] - 1, $"{name}: {levels[name]:0.0}"));
        // Small speakers play nothing below 250 Hz.
        Assert.All(["blast", "engine"], name => Assert.InRange(Loudness(name, from: 250), levels[name] - 5, levels[name]));
    }

    /// <param name="from">The lowest tone that counts, in Hz.</param>
    private double Loudness(string effect, double from = 0)
    {
        var sound = listener.Hear(Listener.Ready(listener.Stage.Sound.Clip("Audio/Effects/" + effect)));
        listener.Hear(3);
        // Weights tones as the ear does: high ones count more, and the lowest ones don't count at all.
        var heard = Filter(Filter(sound, 1.53512485958697, -2.69169618940638, 1.19839281085285, -1.69065929318241, 0.73248077421585), 1, -2, 1, -1.99004745483398, 0.99007225036621);
        for (var pass = 0; pass < 2 && from > 0; pass++) heard = HighPass(heard, from);
        var (energy, most) = (0.0, 0.0);
        for (var at = 0; at < heard.Length; at++)
        {
            energy += heard[at] * heard[at] - (at < Moment ? 0 : heard[at - Moment] * heard[at - Moment]);
            most = Math.Max(most, energy);
        }
        return -0.691 + 10 * Math.Log10(2 * most / Moment);
    }

    private static double[] HighPass(double[] sound, double from)
    {
        var (w, q) = (2 * Math.PI * from / Mixer.Rate, Math.Sqrt(0.5));
        var (cos, alpha) = (Math.Cos(w), Math.Sin(w) / (2 * q));
        var a0 = 1 + alpha;
        return Filter(sound, (1 + cos) / 2 / a0, -(1 + cos) / a0, (1 + cos) / 2 / a0, -2 * cos / a0, (1 - alpha) / a0);
    }

    private static double[] Filter(IReadOnlyList<float> sound, double b0, double b1, double b2, double a1, double a2) => Filter([.. sound.Select(static sample => (double)sample)], b0, b1, b2, a1, a2);

    private static double[] Filter(double[] sound, double b0, double b1, double b2, double a1, double a2)
    {
        var filtered = new double[sound.Length];
        for (var at = 0; at < sound.Length; at++)
        {
            filtered[at] = b0 * sound[at];
            if (at > 0) filtered[at] += b1 * sound[at - 1] - a1 * filtered[at - 1];
            if (at > 1) filtered[at] += b2 * sound[at - 2] - a2 * filtered[at - 2];
        }
        return filtered;
    }
}
