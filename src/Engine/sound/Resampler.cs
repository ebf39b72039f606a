/*
 * Computes each output frame as a weighted sum of the input frames around its place, with silence
 * assumed beyond both ends. Convert looks the weights up in a table that Kernel builds for each
 * conversion.
 */
namespace Quorvel.Engine;

/// <summary>Converts a sound to a different sample rate without adding tones that weren't in it.</summary>
internal static class Resampler
{
    private const int Reach = 12;
    private const int Steps = 256;

    public static float[] Convert(float[] input, int channels, int from, int to)
    {
        if (from == to || input.Length == 0) return input;
        var frames = input.Length / channels;
        var output = new float[(int)((long)frames * to / from) * channels];
        // A lower target rate needs a wider kernel, which removes tones too high for it: from
        // 96000 to 48000, width is 2 and reach 24.
        var width = Math.Max(1, from / (double)to);
        var reach = (int)Math.Ceiling(Reach * width);
        var kernel = Kernel(width, reach);
        for (var i = 0; i < output.Length / channels; i++)
        {
            var place = (double)i * from / to;
            var whole = (int)place;
            // From 44100 to 48000, output frame 1 lies at 0.91875, so step is 235. Input frame 0
            // gets kernel[235] and frame 1 kernel[21].
            var step = (int)((place - whole) * Steps);
            for (var at = Math.Max(0, whole - reach + 1); at < Math.Min(frames, whole + reach); at++)
            {
                var weight = kernel[Math.Abs((at - whole) * Steps - step)];
                for (var channel = 0; channel < channels; channel++) output[i * channels + channel] += input[at * channels + channel] * weight;
            }
        }
        return output;
    }

    /// <summary>One half of a windowed sinc function, in fine steps.</summary>
    private static float[] Kernel(double width, int reach)
    {
        var kernel = new float[(reach + 1) * Steps + 1];
        // The limit of the formula below for x = 0, where it would divide by zero.
        kernel[0] = (float)(1 / width);
        for (var i = 1; i < reach * Steps; i++)
        {
            var x = Math.PI * i / Steps;
            var window = Math.Cos(x / reach / 2);
            kernel[i] = (float)(Math.Sin(x / width) / x * window * window);
        }
        return kernel;
    }
}
