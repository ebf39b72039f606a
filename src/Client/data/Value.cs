/*
 * Wraps a long that can't change and gives it arithmetic and comparisons with another Value, a
 * long, an int, a float or a double. The type of the other operand selects the overload, and with
 * it the width of the calculation and the type of the result: only two Values give a Value again.
 * Sums, differences and products of whole numbers wrap around silently, and their divisions go
 * through Divide. No number becomes a Value implicitly, so that step needs the constructor.
 */
namespace Quorvel.Client;

/// <summary>
/// A quantity in the game: a 64-bit whole number that can be combined with other number types.
/// Calculations with an int are done in 32 bits, so combine times and resources only with a long.
/// </summary>
public readonly struct Value(long l) : IEquatable<Value>
{
    private readonly long val = l;

    public static implicit operator long(Value v) => v.val;
    /// <summary>
    /// Keeps the low 32 bits: 4294967301 becomes 5, and 2147483648 becomes -2147483648.
    /// </summary>
    public static implicit operator int(Value v) => unchecked((int)v.val);

    public override string ToString() => val.ToString(System.Globalization.CultureInfo.InvariantCulture);
    public bool Equals(Value other) => val == other.val;
    /// <summary>
    /// A boxed long or int is never equal here, although == accepts both: new Value(5).Equals(5L)
    /// is false, but new Value(5) == 5L is true.
    /// </summary>
    public override bool Equals(object obj) => obj is Value other && val == other.val;
    public override int GetHashCode() => val.GetHashCode();

    /// <summary>
    /// Wraps around even if the project checks for overflow: the largest long plus 1 gives the
    /// smallest.
    /// </summary>
    public static Value operator +(Value a, Value b) => new(unchecked(a.val + b.val));
    public static Value operator -(Value a, Value b) => new(unchecked(a.val - b.val));
    public static Value operator *(Value a, Value b) => new(unchecked(a.val * b.val));
    /// <summary>
    /// Rounds toward zero, so -7 / 2 gives -3. A divisor of 0 raises a DivideByZeroException.
    /// </summary>
    public static Value operator /(Value a, Value b) => new(Divide(a.val, b.val));
    public static bool operator ==(Value a, Value b) => a.val == b.val;
    public static bool operator !=(Value a, Value b) => a.val != b.val;
    public static bool operator <(Value a, Value b) => a.val < b.val;
    public static bool operator <=(Value a, Value b) => a.val <= b.val;
    public static bool operator >(Value a, Value b) => a.val > b.val;
    public static bool operator >=(Value a, Value b) => a.val >= b.val;

    /// <summary>
    /// Keeps all 64 bits but returns a plain long, so the next step of a longer expression follows
    /// the rules for long.
    /// </summary>
    public static long operator +(Value a, long b) => unchecked(a.val + b);
    public static long operator -(Value a, long b) => unchecked(a.val - b);
    public static long operator *(Value a, long b) => unchecked(a.val * b);
    public static long operator /(Value a, long b) => Divide(a.val, b);
    public static bool operator ==(Value a, long b) => a.val == b;
    public static bool operator !=(Value a, long b) => a.val != b;
    public static bool operator <(Value a, long b) => a.val < b;
    public static bool operator <=(Value a, long b) => a.val <= b;
    public static bool operator >(Value a, long b) => a.val > b;
    public static bool operator >=(Value a, long b) => a.val >= b;

    /// <summary>
    /// The operands keep their order, which matters for - and /: 10L - new Value(3) is 7.
    /// </summary>
    public static long operator +(long a, Value b) => unchecked(a + b.val);
    public static long operator -(long a, Value b) => unchecked(a - b.val);
    public static long operator *(long a, Value b) => unchecked(a * b.val);
    public static long operator /(long a, Value b) => Divide(a, b.val);
    public static bool operator ==(long a, Value b) => a == b.val;
    public static bool operator !=(long a, Value b) => a != b.val;
    public static bool operator <(long a, Value b) => a < b.val;
    public static bool operator <=(long a, Value b) => a <= b.val;
    public static bool operator >(long a, Value b) => a > b.val;
    public static bool operator >=(long a, Value b) => a >= b.val;

    /// <summary>
    /// The value is cut to 32 bits before the addition: 4294967301 + 1 gives 6, while 4294967301 +
    /// 1L gives 4294967302. The sum can wrap as well: 2147483647 + 1 gives -2147483648.
    /// </summary>
    public static int operator +(Value a, int b) => unchecked((int)a.val + b);
    public static int operator -(Value a, int b) => unchecked((int)a.val - b);
    public static int operator *(Value a, int b) => unchecked((int)a.val * b);
    public static int operator /(Value a, int b) => Divide((int)a.val, b);
    /// <summary>
    /// Comparisons widen the int to 64 bits instead of cutting the value: 4294967301 isn't equal to
    /// 5, although its conversion to int gives 5.
    /// </summary>
    public static bool operator ==(Value a, int b) => a.val == b;
    public static bool operator !=(Value a, int b) => a.val != b;
    public static bool operator <(Value a, int b) => a.val < b;
    public static bool operator <=(Value a, int b) => a.val <= b;
    public static bool operator >(Value a, int b) => a.val > b;
    public static bool operator >=(Value a, int b) => a.val >= b;

    public static int operator +(int a, Value b) => unchecked(a + (int)b.val);
    public static int operator -(int a, Value b) => unchecked(a - (int)b.val);
    public static int operator *(int a, Value b) => unchecked(a * (int)b.val);
    public static int operator /(int a, Value b) => Divide(a, (int)b.val);
    public static bool operator ==(int a, Value b) => a == b.val;
    public static bool operator !=(int a, Value b) => a != b.val;
    public static bool operator <(int a, Value b) => a < b.val;
    public static bool operator <=(int a, Value b) => a <= b.val;
    public static bool operator >(int a, Value b) => a > b.val;
    public static bool operator >=(int a, Value b) => a >= b.val;

    /// <summary>
    /// A float has 24 significant bits, so whole numbers above 16777216 may be rounded before the
    /// calculation.
    /// </summary>
    public static float operator +(Value a, float b) => (float)a.val + b;
    public static float operator -(Value a, float b) => (float)a.val - b;
    public static float operator *(Value a, float b) => (float)a.val * b;
    /// <summary>
    /// Keeps the fraction: 7 / 2f is 3.5. A divisor of 0 gives infinity or NaN instead of an error.
    /// </summary>
    public static float operator /(Value a, float b) => (float)a.val / b;
    /// <summary>
    /// Compares after rounding, so a value of 16777217 equals 16777216f.
    /// </summary>
    public static bool operator ==(Value a, float b) => (float)a.val == b;
    public static bool operator !=(Value a, float b) => (float)a.val != b;
    public static bool operator <(Value a, float b) => (float)a.val < b;
    public static bool operator <=(Value a, float b) => (float)a.val <= b;
    public static bool operator >(Value a, float b) => (float)a.val > b;
    public static bool operator >=(Value a, float b) => (float)a.val >= b;

    public static float operator +(float a, Value b) => a + (float)b.val;
    public static float operator -(float a, Value b) => a - (float)b.val;
    public static float operator *(float a, Value b) => a * (float)b.val;
    public static float operator /(float a, Value b) => a / (float)b.val;
    /// <summary>
    /// If the float is NaN, != is true and the other comparisons are false.
    /// </summary>
    public static bool operator ==(float a, Value b) => a == (float)b.val;
    public static bool operator !=(float a, Value b) => a != (float)b.val;
    public static bool operator <(float a, Value b) => a < (float)b.val;
    public static bool operator <=(float a, Value b) => a <= (float)b.val;
    public static bool operator >(float a, Value b) => a > (float)b.val;
    public static bool operator >=(float a, Value b) => a >= (float)b.val;

    /// <summary>
    /// A double has 53 significant bits, so values up to 9007199254740992 are converted exactly and
    /// larger ones may be rounded.
    /// </summary>
    public static double operator +(Value a, double b) => (double)a.val + b;
    public static double operator -(Value a, double b) => (double)a.val - b;
    public static double operator *(Value a, double b) => (double)a.val * b;
    public static double operator /(Value a, double b) => (double)a.val / b;
    public static bool operator ==(Value a, double b) => (double)a.val == b;
    public static bool operator !=(Value a, double b) => (double)a.val != b;
    public static bool operator <(Value a, double b) => (double)a.val < b;
    public static bool operator <=(Value a, double b) => (double)a.val <= b;
    public static bool operator >(Value a, double b) => (double)a.val > b;
    public static bool operator >=(Value a, double b) => (double)a.val >= b;

    /// <summary>
    /// The result can have a fraction: 0.5 * new Value(7) is 3.5. Making a Value of it again takes
    /// a cast to long, which cuts the fraction off.
    /// </summary>
    public static double operator +(double a, Value b) => a + (double)b.val;
    public static double operator -(double a, Value b) => a - (double)b.val;
    public static double operator *(double a, Value b) => a * (double)b.val;
    public static double operator /(double a, Value b) => a / (double)b.val;
    public static bool operator ==(double a, Value b) => a == (double)b.val;
    public static bool operator !=(double a, Value b) => a != (double)b.val;
    public static bool operator <(double a, Value b) => a < (double)b.val;
    public static bool operator <=(double a, Value b) => a <= (double)b.val;
    public static bool operator >(double a, Value b) => a > (double)b.val;
    public static bool operator >=(double a, Value b) => a >= (double)b.val;

    // The most negative number divided by -1 is too large for the type. The processor would raise an error; here, the number stays the same.
    private static long Divide(long a, long b) => b == -1 ? unchecked(-a) : a / b;
    /// <summary>
    /// Chosen when both arguments are ints. Dividing -2147483648 by -1 gives -2147483648 again,
    /// since 2147483648 doesn't fit in an int.
    /// </summary>
    private static int Divide(int a, int b) => b == -1 ? unchecked(-a) : a / b;
}
