using System.Text;
using Quorvel.Client;
using Xunit;

namespace Quorvel.Tests;

public sealed class ArabicShaperTests
{
    /// <summary>
    /// The codes are in drawn order, so the last letter of the word comes first: in the first case,
    /// FE90 is the final form of the third letter.
    /// </summary>
    [Theory]
    [InlineData("ببب", "FE90 FE92 FE91")] // end, middle, start
    [InlineData("دار", "FEAD FE8D FEA9")] // letters that never join the next one
    [InlineData("ماء", "FE80 FE8E FEE3")]
    [InlineData("سلام", "FEE1 FEFC FEB3")] // lam and alef become one character, which joins the letter before it
    [InlineData("لأ لإ لآ", "FEF5 0020 FEF9 0020 FEF7")]
    [InlineData("لَا", "064E FEFB")] // a vowel mark between lam and alef stays
    [InlineData("پگ", "FB93 FB58")]
    [InlineData("بـب", "FE90 0640 FE91")]
    public void Letters_join_their_neighbors(string text, string drawn) =>
        Assert.Equal(drawn, string.Join(' ', ArabicShaper.Shape(text).Select(letter => $"{(int)letter:X4}")));

    /// <summary>Lowercase letters stand in for Arabic ones here, in the given text as well as in the drawn one.</summary>
    [Theory]
    [InlineData("abc de", "ed cba")]
    [InlineData("abc 1,250 de", "ed 1,250 cba")]
    [InlineData("abc 12:30", "12:30 cba")]
    [InlineData("abc VANTOR CLUB, de", "ed ,VANTOR CLUB cba")]
    [InlineData("abc FC 04 (de)", "(ed) FC 04 cba")]
    [InlineData("abc [1] de [2]", "[2] ed [1] cba")]
    [InlineData("[2][1] a", "a [1][2]")]
    [InlineData("abc [1]/100: de", "ed :[1]/100 cba")]
    [InlineData("abc 30% de", "ed 30% cba")]
    [InlineData("+1 abc [1]%", "[1]% cba +1")]
    [InlineData("+1,250% abc", "cba +1,250%")]
    [InlineData("abc CLUB (WEST) de", "ed CLUB (WEST) cba")]
    [InlineData("ab «c»!", "!«c» ba")]
    [InlineData("ab\nCLUB!\n\ncd", "ba\nCLUB!\n\ndc")]
    [InlineData("ab <color=#005C00>cd</color> ef", "fe <color=#005C00>dc</color> ba")]
    [InlineData("ab <color=#005C00>cd\nef</color>", "<color=#005C00>dc</color> ba\n<color=#005C00>fe</color>")]
    [InlineData("a <color=#A12727>b<color=#005C00>c</color>d</color>", "<color=#A12727>d</color><color=#005C00>c</color><color=#A12727>b</color> a")]
    [InlineData("a 😀b", "b😀 a")]
    [InlineData("VANTOR (1)!", "VANTOR (1)!")]
    public void Arabic_lines_run_to_the_left_and_foreign_words_in_them_to_the_right(string text, string drawn) =>
        Assert.Equal(drawn, Latin(ArabicShaper.Shape(Arabic(text))));

    [Fact]
    public void Vowel_marks_can_be_left_out_and_digits_can_be_written_in_Arabic()
    {
        // The mark follows its letter in the text but precedes it in the result, because the line
        // is reversed.
        Assert.Equal("\u064E\uFE8F", ArabicShaper.Shape("\u0628\u064E"));
        Assert.Equal("\uFE8F", ArabicShaper.Shape("\u0628\u064E", tashkeel: false));
        // The digits are replaced but keep their order, 1 before 2, although they move to the left
        // of the letter.
        Assert.Equal("\u0661\u0662 \uFE8F", ArabicShaper.Shape("\u0628 12", hinduNumbers: true));
    }

    /// <summary>
    /// The position in this string links the alphabets: 'a' is the first letter and 'h' the eighth.
    /// Capitals and other signs are not swapped and act as foreign text.
    /// </summary>
    private const string Letters = "ابتثجحخد";

    private static string Arabic(string text) => Swap(text, letter => letter is >= 'a' and <= 'h' ? Letters[letter - 'a'] : letter);

    /// <summary>
    /// FormKC turns the joined forms back into plain letters, which can then be found in the table.
    /// </summary>
    private static string Latin(string text) =>
        Swap(text.Normalize(NormalizationForm.FormKC), letter => Letters.IndexOf(letter) is var at and >= 0 ? (char)('a' + at) : letter);

    private static string Swap(string text, Func<char, char> swap)
    {
        var inTag = false;
        return string.Concat(text.Select(letter =>
        {
            // Inside a tag nothing is swapped, or the "c" of "color" would become Arabic. The
            // closing '>' already counts as outside, but no swap changes it.
            inTag = letter == '<' || (inTag && letter != '>');
            return inTag ? letter : swap(letter);
        }));
    }
}
