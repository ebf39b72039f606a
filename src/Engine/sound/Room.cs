using System.Runtime.Intrinsics;

namespace Quorvel.Engine;

/// <summary>The soft echo of a small hall, as one ear hears it.</summary>
internal sealed class Room
{
    /// <summary>For how many seconds the echo can be heard.</summary>
    public const double Tail = 1.2;

    /// <summary>For each wall, the number of audio frames after which it returns the sound.</summary>
    private static readonly int[] ways = [1687, 1601, 2053, 2251, 1531, 1789];

    /// <summary>The number of frames that are remembered for each wall.</summary>
    private const int Memory = 4096;
    private const uint Size = Memory * 8;

    private readonly float loudness;
    private readonly int wider;
    private readonly Delay[] corners;
    private float[] echo = [];

    /// <summary>The sound on its way back from the walls. All walls are in one array, so that they can be computed together.</summary>
    private readonly float[] late = new float[Size];
    private readonly Vector256<float> keep;
    private Vector256<float> dull;
    private uint now;

    /// <param name="wider">By how many frames each reflection is delayed for this ear. The two ears should hear different echoes.</param>
    public Room(float loudness, int wider)
    {
        (this.loudness, this.wider) = (loudness, wider);
        corners = Array.ConvertAll([347, 113], length => new Delay(length + wider));
        // Within the tail, the echo fades to a thousandth of its loudness.
        for (var wall = 0; wall < ways.Length; wall++) keep = keep.WithElement(wall, (float)Math.Pow(10, -3.0 * (ways[wall] + wider) / (Tail * Mixer.Rate)));
    }

    /// <summary>Adds the echo to the next part of a sound. After the sound has ended, go on calling this for <see cref="Tail"/> seconds.</summary>
    public void AddTo(Span<float> sound)
    {
        if (echo.Length < sound.Length) echo = new float[sound.Length];
        var heard = echo.AsSpan(0, sound.Length);
        Reflect(sound, heard);
        foreach (var corner in corners) corner.Scatter(heard);
        for (var i = 0; i < sound.Length; i++) sound[i] += heard[i] * loudness;
    }

    private void Reflect(ReadOnlySpan<float> sound, Span<float> heard)
    {
        var (late, keep, soft, at) = (this.late, this.keep, dull, now);
        var (a, b, c, d, e, f) = (From(0), From(1), From(2), From(3), From(4), From(5));
        for (var i = 0; i < sound.Length; i++)
        {
            var back = Vector256.Create(late[(at + a) % Size], late[(at + b) % Size], late[(at + c) % Size], late[(at + d) % Size], late[(at + e) % Size], late[(at + f) % Size], 0, 0);
            heard[i] = Vector128.Sum(back.GetLower() + back.GetUpper()) / ways.Length;
            soft = soft * 0.4f + back * 0.6f;
            (Vector256.Create(sound[i]) + soft * keep).CopyTo(late, (int)at);
            at = (at + (uint)Vector256<float>.Count) % Size;
        }
        (dull, now) = (soft, at);

        uint From(int wall) => (uint)((Memory - ways[wall] - wider) * Vector256<float>.Count + wall);
    }

    private sealed class Delay(int length)
    {
        private readonly float[] line = new float[length];
        private int at;

        public void Scatter(Span<float> echo)
        {
            var (late, place) = (line, at);
            for (var i = 0; i < echo.Length; i++)
            {
                var before = late[place];
                var now = echo[i] + before * 0.5f;
                late[place] = now;
                echo[i] = before - now * 0.5f;
                if (++place == late.Length) place = 0;
            }
            at = place;
        }
    }
}
