/*
 * Checks that Fonts finds a typeface with the right glyphs for a role, a character and, for
 * Chinese characters, a region. The tests compare family names, so they fail if a system font
 * steps in for a packaged one. One of them goes through the game's own texts, and so can fail
 * after a mere change of a translation.
 */
using System.Text;
using Quorvel.Client;
using Quorvel.Engine;
using SkiaSharp;
using Xunit;

namespace Quorvel.Tests;

public class FontsTests
{
    /// <summary>
    /// The last Arabic word consists of letters in their joined forms, which have codes and glyphs
    /// of their own.
    /// </summary>
    [Theory]
    [InlineData("Upgrade the Palace ÄÖÜß çñ €", "Noto S")]
    [InlineData("Улучшить дворец", "Noto S")]
    [InlineData("ترقية القصر \uFE8D\uFEE0\uFEFC", "Noto Sans Arabic")]
    [InlineData("升级宫殿 昇級宮殿 資源不足", "Noto Sans CJK")]
    [InlineData("宮殿をアップグレード、「国」の旗", "Noto Sans CJK")]
    public void Every_language_is_drawn_with_the_packaged_fonts(string text, string family)
    {
        foreach (var role in Enum.GetValues<FontRole>())
            foreach (var character in text.Where(c => c > 0x2F))
            {
                var face = Fonts.For(role, character);
                using var font = new SKFont(face);
                Assert.True(font.ContainsGlyph(character), $"{role} {character}");
                // Characters before the Arabic block, such as Latin and Cyrillic ones, may come
                // from Noto Sans or Noto Serif, depending on the role. "Noto S" fits both.
                Assert.StartsWith(character < 0x600 ? "Noto S" : family, face.FamilyName);
            }
    }

    /// <summary>
    /// The character '一' looks alike everywhere, so it comes from the SC font even if a region is
    /// given.
    /// </summary>
    [Theory]
    [InlineData(null, "Noto Sans CJK SC", "Noto Sans CJK SC")]
    [InlineData("jp", "Noto Sans CJK JP", "Noto Sans CJK SC")]
    [InlineData("tc", "Noto Sans CJK TC", "Noto Sans CJK SC")]
    public void Japan_and_Taiwan_get_their_own_shapes_of_the_characters_that_differ(string? region, string differing, string common)
    {
        foreach (var role in Enum.GetValues<FontRole>())
            foreach (var (character, family) in new[] { ('骨', differing), ('！', differing), ('一', common) })
                Assert.Equal(family, Fonts.For(role, character, region)?.FamilyName);
    }

    /// <summary>Common are the characters before the given code of the country's own character set. Of these, the fonts contain all that differ.</summary>
    [Theory]
    [InlineData("JP", "jp", 932, 0x989F)]
    [InlineData("TW", "tc", 950, 0xC940)]
    public void Rare_characters_in_the_games_texts_have_the_shapes_of_Japan_and_Taiwan(string language, string region, int codePage, int rare)
    {
        var (codes, texts) = (CodePagesEncodingProvider.Instance.GetEncoding(codePage)!, new BSONObject(FileIO.readFromSources("Lngs/lng")));
        // Only the block from U+4E00 to U+9FFF is checked. A rare character passes if its family
        // name ends with the region, as "Noto Sans CJK JP" does with "jp".
        var missing = texts.list.SelectMany(text => text.Text(language)).Distinct().Where(c => c is >= '\u4E00' and < '\uA000' && !IsCommon(c) && !Fonts.For(FontRole.Regular, c, region)!.FamilyName.EndsWith(region, StringComparison.OrdinalIgnoreCase));
        Assert.True(!missing.Any(), $"run tools/fonts.py: the font for {language} lacks {string.Concat(missing)}");

        // The two bytes form one number: 0x88 and 0x9F give 0x889F, which is below 0x989F and thus
        // common. A character without a two-byte code in the set counts as rare, and is checked.
        bool IsCommon(char character) => codes.GetBytes([character]) is [var first, var second] && (first << 8 | second) < rare;
    }

    [Fact]
    public void Each_role_has_its_own_typeface_which_is_loaded_only_once()
    {
        Assert.Equal("Noto Serif", Fonts.Of(FontRole.Heading).FamilyName);
        Assert.True(Fonts.Of(FontRole.Bold).IsBold);
        Assert.False(Fonts.Of(FontRole.Regular).IsBold);
        // Both ways must lead to the same object, not just to an equal typeface.
        Assert.Same(Fonts.Of(FontRole.Bold), Fonts.For(FontRole.Bold, 'a'));
    }
}
