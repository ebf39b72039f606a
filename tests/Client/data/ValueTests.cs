/*
 * Pins down how Value, here filled with 64-bit whole numbers, calculates, compares and converts
 * when it meets int, long, float and double operands. Separate tests check the points of a Bezier
 * curve and the removal of accents from text. The tests share no state.
 */
using System.Numerics;
using Quorvel.Client;
using Xunit;

namespace Quorvel.Tests;

public class ValueTests
{
    private static Value V(long number) => new(number);

    [Fact]
    public void A_calculation_with_a_Value_and_a_plain_number_returns_the_type_of_the_plain_number()
    {
        Assert.Equal(new Value(12), V(7) + V(5));
        Assert.Equal((-3L, 3L), (V(7) - 10L, 10L - V(7)));
        Assert.Equal((1, 10.5f, 3.5), (10 / V(7), 1.5f * V(7), V(7) / 2.0));
        // (2^32 + 10) / 2 gives 5 because the int divisor makes the operator cut the value to 32
        // bits, which is 10, before it divides.
        Assert.Equal((-3, 5), (V(-7) / 2, V((1L << 32) + 10) / 2));
        Assert.Equal(1_513_661_167_636, V(1_513_661_167_626) + 10L);
        Assert.Equal(unchecked((int)1_513_661_167_636), V(1_513_661_167_626) + 10);
    }

    [Fact]
    public void Whole_numbers_that_grow_too_large_wrap_around_without_an_error()
    {
        Assert.Equal(long.MinValue, (long)(V(long.MaxValue) + V(1)));
        // Plain C# throws an OverflowException for this division, so the operator can't simply
        // pass it on.
        Assert.Equal(long.MinValue, V(long.MinValue) / -1L);
        Assert.Equal(int.MinValue, V(int.MinValue) / -1);
        Assert.Equal(int.MinValue, (int)V(1L << 31));
    }

    [Fact]
    public void Comparisons_use_all_64_bits()
    {
        var value = V((1L << 32) + 5);
        Assert.True(value == (1L << 32) + 5 && value != 5 && value > 5 && 5 < value && (int)value == 5);
        // 2^53 + 1 has no exact double and rounds to 2^53, hence the equality.
        Assert.True(V((1L << 53) + 1) == (double)(1L << 53));
        Assert.False(V(3) == double.NaN || V(3) < double.NaN || V(3) >= double.NaN);
        Assert.True(V(3) != double.NaN);
    }

    [Fact]
    public void A_curve_leads_from_its_start_to_its_end_and_follows_its_handles()
    {
        // Handles are offsets from their ends, so the X control points are 0, 1, 2 and 3, and the
        // middle is (0 + 3 + 6 + 3) / 8 = 1.5.
        var curve = new Bezier(Vector3.Zero, Vector3.UnitX, -Vector3.UnitX, new Vector3(3, 0, 0));
        Assert.Equal([0, 1.5f, 3], new[] { 0, 0.5f, 1 }.Select(t => curve.GetPointAtTime(t).X));

        // A shift this small leaves the computed end where it was, while the larger one below
        // moves it.
        curve.p3 = new Vector3(3, 0.000005f, 0);
        Assert.Equal(0, curve.GetPointAtTime(1).Y);
        curve.p3 = new Vector3(6, 3, 0);
        Assert.Equal(new Vector3(6, 3, 0), curve.GetPointAtTime(1));
        Assert.Equal(Vector3.Zero, new Bezier(default, default, default, default).GetPointAtTime(2));
    }

    [Fact]
    public void Accents_are_removed() => Assert.Equal("Facon cote", XSONObject.RemoveDiacritics("Façon côté"));
}
