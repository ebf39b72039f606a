namespace Quorvel.Client;

/// <summary>The qualities of scepters, materials and the king's items, from the plainest to the best, as numbers from 1.</summary>
public partial class DataEngine
{
    public virtual int qualityStrToInt(string baseQuality) => Math.Max(0, Array.IndexOf(Names.Qualities, baseQuality)) + 1;

    public virtual string qualityIntToStr(int baseQuality) => baseQuality is >= 1 and <= 5 ? Names.Qualities[baseQuality - 1] : Names.Qualities[0];

    /// <summary>
    /// The worth of a material of this quality, counted in white materials, which are the plainest. Each quality is worth five times the one before.
    /// </summary>
    private static int worthOf(int quality) => (int)Math.Pow(5, quality - 1);
}
