namespace Quorvel.Client;

/// <summary>
/// Makes whole amounts of those computed with factors: the nearest number, a half to the even one, so 0.5 gives 0 and 1.5 gives 2.
/// Such amounts are computed in single precision (write 0.6f, percent / 100f) and rounded once, at the end.
/// What doesn't fit becomes the largest number. Only where a rule says so is an amount cut instead, by a cast.
/// </summary>
public static class Round
{
    public static int ToInt(double amount) => (int)Math.Round(amount, MidpointRounding.ToEven);
    public static long ToLong(double amount) => (long)Math.Round(amount, MidpointRounding.ToEven);
}
