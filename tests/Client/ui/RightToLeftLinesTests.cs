/*
 * Checks how RightToLeftLines.Arrange orders lines that are joined from Arabic texts and the
 * values put into them. ArabicShaper.Shape brings a text from reading order into drawing order.
 * The tests give shaped texts to the constructor as the known ones, join shaped pieces and values
 * as the game would, and pass the result to Arrange. The expected line is either spelled out part
 * by part or made by shaping a whole sentence at once, so the tests rely on Shape itself. Drawn
 * does the latter for sentences with parts that must keep their written order.
 */
using System.Text.RegularExpressions;
using Quorvel.Client;

namespace Quorvel.Tests;

public class RightToLeftLinesTests
{
    /// <summary>
    /// The placeholder [1] stands in the middle, at the start and just before the closing mark, so
    /// that values are tried in different places. The rows below refer to these texts by index, so
    /// a new one belongs at the end.
    /// </summary>
    private static readonly string[] Texts = ["مستوى القصر", "ي", "ساعة", "تبقى [1] دقيقة", "[1] جندي", "لقد هزمت [1]!"];

    /// <summary>
    /// The first text is a line as the game puts it together. The second is what the game draws, written from left to right. "{0}" to "{5}" stand for the
    /// elements of <see cref="Texts"/>.
    /// </summary>
    [Theory]
    [InlineData("{0}", "{0}")]
    [InlineData("{0} 12", "12 {0}")]
    [InlineData("{0}: 12", "12 :{0}")]
    [InlineData("6{1} : 23{2}", "{2}23 : {1}6")]
    [InlineData("{3}", "{3}")]
    [InlineData("{4}", "{4}")]
    [InlineData("{5}", "{5}")]
    [InlineData("{5} 7", "7 {5}")]
    [InlineData("<color=#005C00>+ 10 %</color> {0}", "{0} <color=#005C00>+ 10 %</color>")]
    [InlineData("{0}<color=#005C00> + 7%</color>", "<color=#005C00>+7% </color>{0}")]
    [InlineData("10% {0} {1} 7", "7 {1} {0} 10%")]
    [InlineData("12,300", "12,300")]
    [InlineData("{0} (3)", "(3) {0}")]
    [InlineData("{0}\n{1} 2", "{0}\n2 {1}")]
    public void The_parts_of_an_Arabic_line_run_from_right_to_left(string made, string drawn)
    {
        // The name goes in after shaping, while the constructor below gets the same texts with [1]
        // still in them. Arrange therefore has to recognize {3} to {5} although their placeholder
        // is gone.
        var finished = Texts.Select(text => ArabicShaper.Shape(text).Replace("[1]", "<color=#005C00>Max von Rotenburg</color>")).ToArray();
        var lines = new RightToLeftLines(Texts.Select(text => ArabicShaper.Shape(text)));
        Assert.Equal(string.Format(drawn, finished), lines.Arrange(string.Format(made, finished)));
    }

    [Fact]
    public void Two_sentences_in_one_line_keep_their_spaces()
    {
        var (first, second) = ("وصلوا.", "سقطوا: [1]");
        // The sentences are shaped one by one and joined in reading order, so the first stands on
        // the left. Shaping both as one sentence gives the expected order. The number goes in
        // after shaping in both cases.
        var made = ArabicShaper.Shape(first) + " " + ArabicShaper.Shape(second).Replace("[1]", "1,234");
        Assert.Equal(ArabicShaper.Shape($"{first} {second}").Replace("[1]", "1,234"), new RightToLeftLines([ArabicShaper.Shape(first), ArabicShaper.Shape(second)]).Arrange(made));
    }

    [Fact]
    public void Each_text_of_a_list_keeps_the_value_that_was_put_into_it()
    {
        string[] texts = [.. new[] { "أثناء غيابك – [1].", "مدن كسبتها: [1]", "جنود سقطوا: [1]", "روما", "لندن" }.Select(text => ArabicShaper.Shape(text))];
        // Values are nested two deep: the two cities go into texts[1], the number into texts[2],
        // and the joined list into texts[0]. The expected sentence also has Arabic commas and
        // semicolons where the list was joined with Latin ones.
        var list = string.Join("; ", texts[1].Replace("[1]", $"{texts[3]}, {texts[4]}"), texts[2].Replace("[1]", "1,258"));
        Assert.Equal(Drawn("أثناء غيابك – مدن كسبتها: روما، لندن؛ جنود سقطوا: {1,258}."), new RightToLeftLines(texts).Arrange(texts[0].Replace("[1]", list)));
    }

    [Fact]
    public void An_Arabic_name_put_into_a_text_stays_where_it_was_put()
    {
        var (text, name) = (ArabicShaper.Shape("يقوّي: [1]"), ArabicShaper.Shape("رامي السهام"));
        // The name is a known text too, yet it must not be moved as a part of its own: the line is
        // already in drawing order and has to come back unchanged.
        var shown = text.Replace("[1]", $"<color=#005C00>{name}</color>");
        Assert.Equal(shown, new RightToLeftLines([text, name]).Arrange(shown));
    }

    [Theory]
    [InlineData("[1] حساب ضيف")]
    [InlineData("هزمت [1] جيشك")]
    [InlineData("لقد هزمت [1]")]
    public void A_foreign_name_stays_whole(string words)
    {
        var text = ArabicShaper.Shape(words);
        // The name has spaces and ends in a digit, so a split at either would tear the 7 away from
        // "Old Town".
        var shown = text.Replace("[1]", "Old Town 7");
        Assert.Equal(shown, new RightToLeftLines([text]).Arrange(shown));
    }

    [Fact]
    public void A_text_with_a_large_number_keeps_its_order_when_the_thousands_are_separated()
    {
        var text = ArabicShaper.Shape("اجمع 1234567 من الشرف");
        // The known text holds 1234567 without separators, so it has to be recognized although the
        // line differs from it by two commas.
        var shown = text.Replace("1234567", "1,234,567");
        Assert.Equal(shown, new RightToLeftLines([text]).Arrange(shown));
    }

    /// <summary>
    /// A text, what the game puts into it, and the result. All three are in the order in which they are read, not in the order in which they are drawn. A
    /// "|" separates the parts that the game puts in. Braces in the result mark parts that are drawn as they are written.
    /// </summary>
    [Theory]
    [InlineData("تبقى [1]", "24| ساعة", "تبقى 24\u00A0ساعة")]
    [InlineData("تبقى [1]", "4| ساعة", "تبقى 4\u00A0ساعات")]
    [InlineData("تبقى [1]", "2| ساعة", "تبقى ساعتين")]
    [InlineData("تبقى [1]", "<color=#005C00>|1| ساعة|</color>", "تبقى <color=#005C00>ساعة\u00A0واحدة</color>")]
    [InlineData("تبقى [1]", "6|ي| : 11|س", "تبقى 6ي : 11س")]
    [InlineData("لمدة 4 ساعات", "", "لمدة 4\u00A0ساعات")]
    [InlineData("يفتح: [1]", "القصر| Lv. 3, |الثكنة", "يفتح: القصر مستوى 3، الثكنة")]
    [InlineData("وصل[1]", " <color=#005C00>|مواد| +8250</color>", "وصل <color=#005C00>مواد {+8250}</color>")]
    [InlineData("أكبر بنسبة [1]%", "<color=#005C00>30</color>", "أكبر بنسبة {<color=#005C00>30</color>%}")]
    [InlineData("[1]", "230,000/4|ساعة", "{230,000/4}\u00A0ساعات")]
    [InlineData("[1]", "+30 / |الهزيمة|: -1", "{+30} / الهزيمة: {-1}")]
    [InlineData("[1]", "الأخوية| |القصر", "الأخوية: القصر")]
    [InlineData("القصر Lv. [1]", "2", "القصر مستوى 2")]
    [InlineData("مكتب الاستخبارات Lv. [1]", "12", "مكتب الاستخبارات مستوى 12")]
    [InlineData("[1]", "قُده| 5", "قُده 5")]
    [InlineData("[1]", "+60 Exp", "{+60} خبرة")]
    [InlineData("[1]", "+20 |النقاط", "{+20} نقطة")]
    [InlineData("[1]", "المركز| #2", "المركز 2")]
    [InlineData("[1]", "القصر| (|الثكنة|); |الأخوية", "القصر (الثكنة)؛ الأخوية")]
    [InlineData("[1]", "القصر|: |الثكنة|; |مواد|: 258; |الأخوية", "القصر: الثكنة؛ مواد: 258؛ الأخوية")]
    [InlineData("[1]", "VIP Lv. 3", "مستوى VIP 3")]
    [InlineData("[1]", "الميزة الرئيسية| : 10% |الميزة الرئيسية| |القصر", "الميزة الرئيسية: {10%} الميزة الرئيسية: القصر")]
    [InlineData("[1]", "المشاة الخفيفة| |الصحة| +4%", "المشاة الخفيفة: الصحة {+4%}")]
    [InlineData("[1]", "-3| دقيقة", "{-3}\u00A0دقائق")]
    [InlineData("[1]", "القصر|\n/home/anna", "القصر\n{/home/anna}")]
    [InlineData("[1]", "Lv. 9/Lv. 10", "مستوى 9/مستوى 10")]
    [InlineData("[1]", "<color=#005C00>Lv. 6</color>", "<color=#005C00>مستوى 6</color>")]
    [InlineData("[1]", "148,250", "148,250")]
    public void Texts_are_still_correct_Arabic_after_the_game_has_put_something_into_them(string text, string put, string read)
    {
        string[] known = ["ساعة", " ساعة", "ي", "س", "القصر", "الثكنة", "مواد", "الهزيمة", "الأخوية", "الميزة الرئيسية", "مستوى VIP", "قُده", "النقاط", "المركز", "مكتب الاستخبارات", "المشاة الخفيفة", "الصحة", " دقيقة", text];
        // A text that is only "[1]" is left out of the known ones, so those rows test lines that
        // consist entirely of parts put in.
        var lines = new RightToLeftLines(known.Where(known => known != "[1]").Select(known => ArabicShaper.Shape(known)));
        // Only a part that equals a known text exactly, spaces included, is shaped. In "24| ساعة"
        // the 24 stays as it is, and the word with its leading space is shaped.
        var made = ArabicShaper.Shape(text).Replace("[1]", string.Concat(put.Split('|').Select(part => known.Contains(part) ? ArabicShaper.Shape(part) : part)));
        Assert.Equal(Drawn(read), lines.Arrange(made));
    }

    /// <summary>Puts a text into the order in which it is drawn, except for the parts in braces, which stay as they are.</summary>
    private static string Drawn(string read)
    {
        var whole = new List<string>();
        var marked = Regex.Replace(read, @"\{(.*?)\}", piece =>
        {
            whole.Add(piece.Groups[1].Value);
            // The piece is already in the list, so the first becomes 707 and the second 717. Shape
            // must keep these digits together. The single digit allows ten pieces, and the
            // sentence must not contain such a number itself.
            return "7" + (char)('0' + whole.Count - 1) + "7";
        });
        var drawn = ArabicShaper.Shape(marked);
        for (var at = 0; at < whole.Count; at++) drawn = drawn.Replace($"7{at}7", whole[at]);
        return drawn;
    }
}
