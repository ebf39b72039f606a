/*
 * Prepares numbers and coloured text for display; the int and Value overloads convert to long, so
 * one method does all the grouping.
 */
using System.Globalization;

namespace Quorvel.Client;

/// <summary>Numbers and colours inside texts.</summary>
public partial class UIEngine
{
    public virtual string getNumberText(int number) => getNumberText((long)number);
    public virtual string getNumberText(Value number) => getNumberText((long)number);
    /// <summary>
    /// The separator is a comma in any system language: 1234567 becomes "1,234,567", and 0 stays
    /// "0".
    /// </summary>
    public virtual string getNumberText(long number) => number.ToString("#,0", CultureInfo.InvariantCulture);

    public virtual string getGreenText(string text) => "<color=#005C00>" + text + "</color>";
    public virtual string getLightGreenText(string text) => "<color=#1BE800FF>" + text + "</color>";
    public virtual string getRedText(string text) => "<color=#A12727>" + text + "</color>";
}
