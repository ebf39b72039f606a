namespace Quorvel.Client;

/// <summary>A whole number that is masked in memory, as the database's numbers are.</summary>
public readonly struct Masked
{
    private readonly int stored;

    private Masked(int number) => stored = number ^ Mask;

    private static int Mask => unchecked((int)XSONObject.memkey);

    public static implicit operator Masked(int number) => new(number);
    public static implicit operator int(Masked masked) => masked.stored ^ Mask;
}
