using Quorvel.Client;

namespace Quorvel.Tests;

public class RightToLeftLinesTests
{
    private static readonly string[] Texts = ["مستوى القصر", "ي", "ساعة", "تبقى [1] دقيقة", "[1] جندي", "لقد هزمت [1]!"];

    /// <summary>What code puts together, as drawn from the left: "0" to "4" in braces are the finished texts.</summary>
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
    [InlineData("{0}<color=#005C00> + 7%</color>", "<color=#005C00>+ 7% </color>{0}")]
    [InlineData("10% {0} {1} 7", "7 {1} {0} 10%")]
    [InlineData("12,300", "12,300")]
    [InlineData("{0} (3)", "(3) {0}")]
    [InlineData("{0}\n{1} 2", "{0}\n2 {1}")]
    public void An_Arabic_line_is_ordered_as_a_whole(string made, string drawn)
    {
        var finished = Texts.Select(text => ArabicShaper.Shape(text).Replace("[1]", "<color=#005C00>Max von Rotenburg</color>")).ToArray();
        var lines = new RightToLeftLines(Texts.Select(text => ArabicShaper.Shape(text)));
        Assert.Equal(string.Format(drawn, finished), lines.Arrange(string.Format(made, finished), fromRight: true));
    }

    [Fact]
    public void An_Arabic_name_put_into_a_text_stays_where_it_was_put()
    {
        var (text, name) = (ArabicShaper.Shape("يقوّي: [1]"), ArabicShaper.Shape("رامي السهام"));
        var shown = text.Replace("[1]", $"<color=#005C00>{name}</color>");
        Assert.Equal(shown, new RightToLeftLines([text, name]).Arrange(shown, fromRight: true));
    }

    [Theory]
    [InlineData("[1] حساب ضيف")]
    [InlineData("هزمت [1] جيشك")]
    [InlineData("لقد هزمت [1]")]
    public void A_foreign_name_stays_whole(string words)
    {
        var text = ArabicShaper.Shape(words);
        var shown = text.Replace("[1]", "Old Town 7");
        Assert.Equal(shown, new RightToLeftLines([text]).Arrange(shown, fromRight: true));
    }

    [Fact]
    public void A_typed_name_is_joined_in_every_language() =>
        Assert.Equal($"Von {ArabicShaper.Shape("محمد علي")} besiegt", new RightToLeftLines([]).Arrange("Von محمد علي besiegt", fromRight: false));
}
