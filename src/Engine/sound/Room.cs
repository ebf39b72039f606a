namespace Quorvel.Engine;

/// <summary>The soft echo of a small hall, as one ear hears it.</summary>
internal sealed class Room
{
    /// <summary>Seconds that it rings on.</summary>
    public const double Tail = 1.2;

    private readonly float loudness;
    private readonly Delay[] walls;
    private readonly Delay[] corners;
    private float[] echo = [];

    /// <param name="wider">Makes the other ear's echo differ.</param>
    public Room(float loudness, int wider)
    {
        this.loudness = loudness;
        walls = Array.ConvertAll([1687, 1601, 2053, 2251, 1531, 1789], length => new Delay(length + wider));
        corners = Array.ConvertAll([347, 113], length => new Delay(length + wider));
    }

    /// <summary>Adds the echo to the next moment of a sound. It comes to its end within the silence of its tail.</summary>
    public void AddTo(Span<float> sound)
    {
        if (echo.Length < sound.Length) echo = new float[sound.Length];
        var heard = echo.AsSpan(0, sound.Length);
        heard.Clear();
        foreach (var wall in walls) wall.Reflect(sound, heard, 1f / walls.Length);
        foreach (var corner in corners) corner.Scatter(heard);
        for (var i = 0; i < sound.Length; i++) sound[i] += heard[i] * loudness;
    }

    private sealed class Delay(int length)
    {
        // Back to a thousandth within the tail, the high tones first.
        private readonly float keep = (float)Math.Pow(10, -3.0 * length / (Tail * Mixer.Rate));
        private readonly float[] line = new float[length];
        private int at;
        private float dull;

        public void Reflect(ReadOnlySpan<float> sound, Span<float> echo, float share)
        {
            var (late, place, soft) = (line, at, dull);
            for (var i = 0; i < sound.Length; i++)
            {
                var heard = late[place];
                soft = 0.4f * soft + 0.6f * heard;
                late[place] = sound[i] + soft * keep;
                echo[i] += heard * share;
                if (++place == late.Length) place = 0;
            }
            (at, dull) = (place, soft);
        }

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
