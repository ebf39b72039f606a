namespace Quorvel.Client;

/// <summary>The colours of the king's things, from the plain to the best, as numbers from 1.</summary>
public partial class DataEngine
{
    private static readonly string[] qualities = ["White", "Green", "Blue", "Purple", "Orange"];

    public virtual int qualityStrToInt(string baseQuality) => Math.Max(0, Array.IndexOf(qualities, baseQuality)) + 1;

    public virtual string qualityIntToStr(int baseQuality) => baseQuality is >= 1 and <= 5 ? qualities[baseQuality - 1] : qualities[0];
}
