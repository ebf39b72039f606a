/*
 * Checks that Round takes halves to the even neighbour, so 1.5 and 2.5 both give 2.
 */
using Quorvel.Client;

namespace Quorvel.Tests;

public sealed class RoundTests
{
    [Theory]
    [InlineData(0.5, 0)]
    [InlineData(1.5, 2)]
    [InlineData(2.5, 2)]
    [InlineData(7.5, 8)]
    [InlineData(-2.5, -2)]
    [InlineData(2.51, 3)]
    [InlineData(1f / 200 * 100, 0)]
    [InlineData(3f / 200 * 100, 2)]
    [InlineData(10 * (25 / 100f), 2)]
    public void Halves_are_rounded_to_the_nearest_even_number(double amount, int whole) => Assert.Equal((whole, whole), (Round.ToInt(amount), (int)Round.ToLong(amount)));

    [Fact]
    public void An_amount_too_large_for_an_int_stays_exact_in_ToLong_and_becomes_the_largest_int_in_ToInt()
    {
        // 3e9 is exact as a float but exceeds the largest int, 2,147,483,647, so ToInt stops at
        // that limit instead of wrapping.
        Assert.Equal(3_000_000_000, Round.ToLong(3e9f));
        Assert.Equal(int.MaxValue, Round.ToInt(3e9f));
    }
}
