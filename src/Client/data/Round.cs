namespace Quorvel.Client;

/// <summary>
/// Rounds to the nearest whole number. Halves become the nearest even number: 0.5 gives 0, and 1.5 gives 2.
/// Amounts that depend on factors are computed in single precision (write 0.6f, percent / 100f) and rounded once, at the end.
/// An amount that is too large for the type becomes the type's largest number. Use a cast only where a rule says that the fraction is cut off.
/// </summary>
public static class Round
{
    public static int ToInt(double amount) => (int)Math.Round(amount, MidpointRounding.ToEven);
    public static long ToLong(double amount) => (long)Math.Round(amount, MidpointRounding.ToEven);
}
