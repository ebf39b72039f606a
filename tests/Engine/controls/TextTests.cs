/*
 * Checks how a Text breaks, orders, colors, measures, shortens and draws its value, and how it
 * maps between indices and places. Make builds a text in a box of its own, and most tests then
 * compare caret positions, preferred widths or drawn pixels with those of a second text or a known
 * result. Lines turns caret positions into a string with marked breaks. The tests at the end
 * depend on the fonts of the system: Until advances the shared stage while such fonts are
 * searched, and SystemHasHebrew decides which outcome is expected.
 */
using System.Diagnostics;
using System.Numerics;
using System.Text.RegularExpressions;
using Quorvel.Engine;
using SkiaSharp;

namespace Quorvel.Tests;

public class TextTests
{
    private static readonly TextLook Look = new("", FontRole.Regular, 15, SKColors.Black, SKColors.Transparent);
    private readonly Stage stage = new();

    private Text Make(string value, float width = 200, float height = 100)
    {
        // The object is placed on the stage without a parent. Its size is also the width at which
        // the text wraps, so callers choose narrow boxes to force breaks. The default of 200 by
        // 100 matches the bitmap in ColorAt.
        var item = new SceneObject(stage, "text");
        item.PlaceBox(0, 0, width, height, Anchor.TopLeft);
        return item.Add(new Text { Value = value, Look = Look, Align = Align.TopLeft });
    }

    /// <summary>
    /// Marks a break wherever the caret is lower than at the character before. A space or line feed
    /// at a break keeps the Y of its own line, so it stands before the mark: "line\n|break". The
    /// characters come from Value, so color tags and cut off letters would appear here too.
    /// </summary>
    private static string Lines(Text text)
    {
        var lines = "";
        for (var i = 0; i < text.Value.Length; i++)
        {
            if (i > 0 && text.CaretAt(i).Y > text.CaretAt(i - 1).Y) lines += "|";
            lines += text.Value[i];
        }
        return lines;
    }

    /// <summary>
    /// The cases cover one rule each. A hyphen allows a break in "well-known" but not between the
    /// digits of "10-20". French quotes and question marks stay with the word they belong to,
    /// despite the space. A word that is too wide is split anywhere. In Chinese and Japanese, a
    /// full stop, closing bracket or "ー" doesn't begin a line, an opening bracket doesn't end one,
    /// and "1,200" stays whole. Where there is room, Japanese lines end between phrases rather than
    /// in the middle of a word.
    /// </summary>
    [Theory]
    [InlineData("The quick brown fox", 80, "The quick |brown fox")]
    [InlineData("one  two", 40, "one  |two")]
    [InlineData("well-known", 50, "well-|known")]
    [InlineData("from 10-20", 50, "from |10-20")]
    [InlineData("Il dit « oui »", 55, "Il dit |« oui »")]
    [InlineData("Il dit oui ?", 63, "Il dit |oui ?")]
    [InlineData("unbreakable", 50, "unbre|akable")]
    [InlineData("line\nbreak", 200, "line\n|break")]
    [InlineData("建造兵营。训练", 61, "建造兵|营。训练")]
    [InlineData("建造（兵营）", 46, "建造|（兵|营）")]
    [InlineData("ファイター", 31, "ファ|イ|ター")]
    [InlineData("生产1,200金钱", 61, "生产|1,200金|钱")]
    [InlineData("兵士を訓練します。新しい兵が加わります。", 170, "兵士を訓練します。|新しい兵が加わります。")]
    [InlineData("報酬をまだ受け取っていません", 140, "報酬をまだ|受け取っていません")]
    [InlineData("ここからお越しください", 110, "ここから|お越しください")]
    [InlineData("レベルが上がります", 100, "レベルが|上がります")]
    [InlineData("大きな都市を築きました", 60, "大きな都|市を築き|ました")]
    [InlineData("ガレー船：士気（巻物）", 150, "ガレー船：士気|（巻物）")]
    [InlineData("投石车：敏捷（卷轴）", 135, "投石车：敏捷|（卷轴）")]
    public void Lines_end_where_the_language_allows(string value, float width, string expected) =>
        Assert.Equal(expected, Lines(Make(value, width, 300)));

    [Fact]
    public void Centered_sentences_have_lines_of_similar_length()
    {
        for (var width = 200; width < 400; width += 10)
        {
            var text = Make("Building takes time. This once your people finish at once: press the palace.", width, 100);
            var count = Lines(text).Split('|').Length;
            // The left-aligned text has set the number of lines, so centering may even out their
            // lengths but not add a line.
            text.Align = Align.Center;
            var lines = Lines(text).Split('|');
            Assert.Equal(count, lines.Length);
            // The shortest line needs at least 60% of the longest one's characters. The upper
            // bound of 100 has no effect, as the whole sentence is shorter.
            Assert.InRange(lines.Min(line => line.Length), lines.Max(line => line.Length) * 0.6, 100);
        }
    }

    /// <summary>The expected string describes equally wide parts of the text: "." for a pale one, "#" for any other.</summary>
    /// <param name="tail">How many characters the tail has. The last of them is the last digit of the text.</param>
    [Theory]
    [InlineData("0m : 11s", 0, "..###")]
    [InlineData("25m : 0s", 0, "###..")]
    [InlineData("<color=#000000>+ 0 %</color>", 0, "...")]
    [InlineData("+ 10 %", 0, "####")]
    [InlineData("0:10:16", 3, ".###..")]
    [InlineData("8888 8888 MMM", 4, "##.##")]
    public void The_tail_of_a_text_is_pale_and_so_is_each_part_whose_number_is_zero(string value, int tail, string expected)
    {
        var text = Make(value);
        (text.PaleZeros, text.Tail, text.Wrap) = (true, tail, false);
        // In small letters, thin lines are pale on some systems.
        const int Scale = 4;
        using var surface = SKSurface.Create(new SKImageInfo(200 * Scale, 40 * Scale));
        surface.Canvas.Clear(SKColors.White);
        surface.Canvas.Scale(Scale);
        text.Draw(surface.Canvas, text.Object.Size);
        using var pixels = SKBitmap.FromImage(surface.Snapshot());
        // Each pixel column is assigned to one of the equally wide parts, and the darkest pixel of
        // a part decides its sign. With five parts, a column at 30% of the text's width belongs to
        // part (int)1.5 = 1. Columns to the right of the text get a number beyond the last part
        // and are ignored. The letters are black on white, so a darkest red value above 80 means
        // that the part has no fully dark letter.
        var shades = Enumerable.Range(0, expected.Length).Select(part => Enumerable.Range(0, pixels.Width)
            .Where(x => (int)(x * expected.Length / text.PreferredWidth / Scale) == part)
            .Min(x => Enumerable.Range(0, pixels.Height).Min(y => pixels.GetPixel(x, y).Red)) > 80 ? '.' : '#');
        Assert.Equal(expected, string.Concat(shades));
    }

    [Theory]
    [InlineData("15230", "15,230")]
    [InlineData("1234567 / 900", "1,234,567 / 900")]
    [InlineData("for <color=#005C00>24 h 0 min</color>", "for 24 h")]
    [InlineData("<color=#005C00>1 h 30 min</color>", "1 h 30 min")]
    [InlineData("<color=#A12727>1600</color>", "1,600")]
    [InlineData("4 h 0 min", "4 h")]
    [InlineData("4 h 10 min", "4 h 10 min")]
    [InlineData("<color=#005C00>10</color> more", "10 more")]
    [InlineData("<color=#005C00>24小时0分钟</color>", "24小时")]
    public void Thousands_are_separated_and_zero_minutes_at_the_end_of_a_duration_are_left_out(string value, string drawn)
    {
        var text = Make(value);
        (text.Thousands, text.Brief) = (true, true);
        // Value itself isn't expected to change, so the width is compared with that of a text that
        // already contains the expected characters.
        Assert.Equal(Make(drawn).PreferredWidth, text.PreferredWidth);
    }

    [Fact]
    public void The_colon_before_hundredths_of_a_second_is_drawn_as_a_point()
    {
        Assert.Equal(Drawn("0:01.47", 3), Drawn("0:01:47", 3));
        // Without a tail, the colon stays a colon. This also proves that the pixels can tell the
        // two signs apart.
        Assert.NotEqual(Drawn("0:01.47", 0), Drawn("0:01:47", 0));

        byte[] Drawn(string value, int tail)
        {
            var text = Make(value);
            text.Tail = tail;
            using var surface = SKSurface.Create(new SKImageInfo(200, 40));
            text.Draw(surface.Canvas, text.Object.Size);
            using var pixels = SKBitmap.FromImage(surface.Snapshot());
            return pixels.Bytes;
        }
    }

    [Fact]
    public void If_Arabic_is_stored_in_drawing_order_the_first_line_shows_the_end_of_the_string()
    {
        // In drawing order, the sentence begins at the end of the string. The caret near that end
        // must therefore be on a higher line than the caret at index 0.
        var text = Make("ﻞﻳﻮﻃ ﻦﻣﺯ ﺬﻨﻣ ﺎﻬﺘﻴﻨﺑ", 60);
        Assert.True(text.CaretAt(text.Value.Length - 2).Y < text.CaretAt(0).Y);
    }

    /// <summary>The second text has the same words, as they appear from left to right.</summary>
    [Theory]
    [InlineData("لدي 500 جندي و 20 فارسًا (تقريبًا)!", "(تقريبًا)! فارسًا 20 و جندي 500 لدي", false)]
    [InlineData("هل نهاجم Wölfe الآن؟", "الآن؟ Wölfe نهاجم هل", false)]
    [InlineData("أحمد hat 5 Städte, سارة hat 3.", "أحمد hat 5 Städte, سارة hat 3.", false)]
    [InlineData("ﻻ أعرف", "أعرف ﻻ", false)]
    [InlineData("Anna: عندي 5 قلاع, ok?", "Anna: قلاع, 5 عندي ok?", false)]
    [InlineData("عبد الرحمن siegt!", "الرحمن عبد siegt!", true)]
    [InlineData("Gerächt von عبد الرحمن الشمري", "Gerächt von الشمري الرحمن عبد", true)]
    public void Arabic_sentences_and_names_run_from_right_to_left_in_every_language(string typed, string shown, bool withNames)
    {
        var text = Make(typed, 900);
        text.RichText = withNames;
        // The words are sorted by the X of the caret behind their first character, which gives
        // their order on the screen. The width of 900 keeps them on one line, as X alone would mix
        // up the words of several lines.
        Assert.Equal(shown, string.Join(' ', Regex.Matches(typed, @"\S+").OrderBy(word => text.CaretAt(word.Index + 1).X)));
    }

    [Fact]
    public void The_letters_of_an_Arabic_name_are_joined_on_the_world_map_too()
    {
        using Lettering typed = new("محمد علي", Look), joined = new("ﻲﻠﻋ ﺪﻤﺤﻣ", Look);
        // Arabic letters change their shape and width when they are joined. The second string
        // already consists of joined forms in drawing order, so equal widths mean that the typed
        // name has been joined as well.
        Assert.Equal(joined.Width, typed.Width, 3);
    }

    [Fact]
    public void A_number_at_the_end_of_an_Arabic_name_is_on_its_left_even_in_a_sentence()
    {
        var text = Make("Du hast <color=#005C00>خالد 77</color> besiegt!", 900);
        // The name runs from right to left, so the number that follows it has the smaller X,
        // although the sentence around it runs from left to right.
        Assert.True(text.CaretAt(text.Value.IndexOf("77") + 1).X < text.CaretAt(text.Value.IndexOf("لد")).X);
    }

    /// <summary>The name takes up more than half of the sentence, and doesn't fit on its first line.</summary>
    [Fact]
    public void A_sentence_that_ends_with_an_Arabic_name_begins_on_its_first_line() =>
        Assert.Equal("Gerächt von عبد |الرحمن الشمري", Lines(Make("Gerächt von عبد الرحمن الشمري", 130)));

    [Fact]
    public void Neighboring_English_words_in_an_Arabic_text_stay_on_one_line()
    {
        for (var width = 70; width < 200; width += 5)
        {
            var text = Make("ﻞﻳﻮﻃ ﻦﻣﺯ Old Town ﺬﻨﻣ ﺎﻬﺘﻴﻨﺑ", width);
            Assert.Equal(text.CaretAt(text.Value.IndexOf("Old")).Y, text.CaretAt(text.Value.IndexOf("Town")).Y);
        }
    }

    [Theory]
    [InlineData("AV", true)]
    [InlineData("To", true)]
    [InlineData("HH", false)]
    [InlineData("A\u00A0V", false)]
    public void Letters_that_would_leave_a_gap_are_set_closer_together(string pair, bool closer)
    {
        // Measuring each letter in a text of its own leaves out any closing up between neighbors.
        // The sum is thus the width of the pair without it, and 0.1 allows for rounding.
        var apart = pair.Sum(letter => Make(letter.ToString()).PreferredWidth);
        Assert.Equal(closer, Make(pair).PreferredWidth < apart - 0.1f);
    }

    [Theory]
    [InlineData("a<color=#005C00>b</color>c", true, "abc")]
    [InlineData("<color=#005C0080>a<color=#A12727>b</color></color>", true, "ab")]
    [InlineData("a</color>b<color=#A12727>c", true, "abc")]
    [InlineData("<color=#12>a", true, "<color=#12>a")]
    [InlineData("<color=#12345", true, "<color=#12345")]
    [InlineData("<color=#005C00>a</color>", false, "<color=#005C00>a</color>")]
    public void Only_valid_color_tags_are_hidden(string value, bool rich, string shown)
    {
        var text = Make(value);
        text.RichText = rich;
        var plain = Make(shown);
        plain.RichText = false;
        Assert.Equal(plain.PreferredWidth, text.PreferredWidth);
    }

    [Fact]
    public void Letters_inside_a_color_tag_have_its_color_and_fade_with_the_text()
    {
        var text = Make("██<color=#FF0000>██</color>");
        // Indices count the characters of hidden tags too: two blocks and the 15 characters of the
        // opening tag put the first red block at 17.
        Assert.Equal((SKColors.Black, SKColors.Red), (ColorAt(text, 0), ColorAt(text, 17)));
        text.Color = new SKColorF(0, 0, 1, 0.5f);
        // Half of 255 is 127.5. The red block must fade just as much, although its tag names a
        // color without alpha.
        Assert.InRange(ColorAt(text, 0).Alpha, 126, 129);
        Assert.InRange(ColorAt(text, 17).Alpha, 126, 129);
    }

    private static SKColor ColorAt(Text text, int index)
    {
        using var bitmap = new SKBitmap(200, 100);
        using var canvas = new SKCanvas(bitmap);
        text.Draw(canvas, text.Object.Size);
        // The caret marks the upper left corner of a letter. Four pixels to the right and half a
        // line down is inside a block character, away from its blurred edges.
        var place = text.CaretAt(index);
        return bitmap.GetPixel((int)place.X + 4, (int)(place.Y + text.LineHeight / 2));
    }

    [Fact]
    public void A_text_takes_the_largest_size_that_fits_its_box_and_reports_if_none_fits()
    {
        var text = Make("Verteidigungsanlagen verbessern", 120, 30);
        Assert.True(text.Overflows);
        text.Fit = true;
        Assert.False(text.Overflows);
        // A line is 1.3 times as high as the letter size. Two lines of size 11 take 28.6 of the 30
        // units, while size 12 would need 31.2.
        Assert.Equal(11 * 1.3f, text.LineHeight, 3);
        text.Object.Width = 300;
        // With more room, the text returns to the size of its look, 15, and doesn't grow beyond
        // it.
        Assert.Equal(15 * 1.3f, text.LineHeight, 3);
        text.Object.Width = 60;
        Assert.True(text.Overflows);
    }

    [Fact]
    public void A_text_that_doesnt_fit_is_cut_off_and_ends_with_dots()
    {
        var text = Make("A very long player's name", 100, 20);
        text.Dots = true;
        // The canvas may be tiny, as only the effect of drawing on the text's layout matters here.
        text.Draw(new SKCanvas(new SKBitmap(1, 1)), text.Object.Size);
        Assert.False(text.Overflows);
        text.Object.Width = 300;
        // Lines reads the full Value, so this checks that the wider box leaves no break behind
        // from the narrow one.
        Assert.Equal("A very long player's name", Lines(text));
    }

    /// <summary>Arabic is read from the right, so the dots belong on the left.</summary>
    [Theory]
    [InlineData("عبد الرحمن الشمري", true)]
    [InlineData("عبد الرحمن الشمري", false)]
    [InlineData("ﻱﺮﻤﺸﻟﺍ ﻦﻤﺣﺮﻟﺍ ﺪﺒﻋ", true)]
    [InlineData("ﻱﺮﻤﺸﻟﺍ ﻦﻤﺣﺮﻟﺍ ﺪﺒﻋ", false)]
    public void An_Arabic_name_that_is_cut_off_keeps_its_beginning(string name, bool wraps)
    {
        Assert.Equal(Beginning(300), Beginning(80));

        byte[] Beginning(float width)
        {
            var text = Make(name, width, 20);
            (text.Align, text.Dots, text.Wrap, text.RichText) = (Align.TopRight, true, wraps, false);
            using var surface = SKSurface.Create(new SKImageInfo(30, 20));
            // Only the rightmost 30 units of the box land on the surface, whatever its width. The
            // name begins there, so the picture must be the same whether the rest fits into 300
            // units or is cut off at 80, with the dots further left.
            surface.Canvas.Translate(30 - width, 0);
            text.Draw(surface.Canvas, text.Object.Size);
            using var pixels = SKBitmap.FromImage(surface.Snapshot());
            return pixels.Bytes;
        }
    }

    /// <summary>Three lines of the smallest size need all of this height.</summary>
    [Fact]
    public void A_text_that_fits_only_in_small_letters_loses_none_of_its_lines()
    {
        var text = Make("one\ntwo\nthree", 100, 40);
        // With both switched on, shrinking has to come before cutting: at size 15, three lines
        // would need 58.5 units, and the dots would replace some of the text.
        text.Fit = text.Dots = true;
        Assert.Equal("one\n|two\n|three", Lines(text));
    }

    [Theory]
    [InlineData("Typing in a field that wraps\n\nand goes on ")]
    [InlineData("建造兵营。训练士兵！")]
    [InlineData("")]
    public void A_click_on_the_caret_finds_the_carets_index(string value)
    {
        var text = Make(value, 90, 300);
        // The caret's place is the top of its line, so 8 units further down is a point within that
        // line, which is 19.5 high. The loop includes the place behind the last character, and for
        // an empty text it is the only one.
        for (var i = 0; i <= value.Length; i++)
            Assert.Equal(i, text.IndexAt(text.CaretAt(i) + new Vector2(0, 8)));
    }

    [Fact]
    public void Line_ends_and_the_selection_follow_the_wrapping()
    {
        var text = Make("The quick brown fox", 80);
        // The first line holds "The quick " with its space at index 9. LineEnd stops before that
        // space, while the next line starts after it, at 10.
        Assert.Equal((0, 9), (text.LineStart(4), text.LineEnd(4)));
        Assert.Equal((10, 19), (text.LineStart(10), text.LineEnd(10)));
        List<SKRect> boxes = [];
        text.Selection(4, 12, boxes);
        // The selection spans the break, so it gives one box per line: from the caret at 4
        // onwards, and from the left edge to the caret at 12.
        Assert.Equal([text.CaretAt(4).X, 0], boxes.Select(b => b.Left));
        Assert.Equal(text.CaretAt(12).X, boxes[1].Right);
        // The list still holds two boxes, so this also shows that Selection empties it first.
        text.Selection(5, 5, boxes);
        Assert.Empty(boxes);
    }

    [Fact]
    public void Odd_characters_never_make_a_text_fail()
    {
        // The fixed seed repeats the same texts in each run, so that a failure can be reproduced.
        // The pieces include halves of surrogate pairs, joined emoji, control characters and
        // unfinished tags.
        var random = new Random(1);
        string[] pieces = ["\ud83d", "\ude00", "😀", "👨‍👩‍👧", "e\u0301", "\0", "\r\n", "\t", "\u200f", "<", "<color=#", "</color>", "ab ", "營", "\ufffe", "لا ", "\uFEE2", "5("];
        using var canvas = new SKCanvas(new SKBitmap(1, 1));
        for (var round = 0; round < 200; round++)
        {
            var text = Make(string.Concat(Enumerable.Range(0, random.Next(12)).Select(_ => pieces[random.Next(pieces.Length)])), random.Next(60), 30);
            (text.Fit, text.Dots, text.Wrap) = (random.Next(2) == 0, random.Next(2) == 0, random.Next(2) == 0);
            text.Draw(canvas, text.Object.Size);
            // Several indices can share one place, for instance within a tag, so the click only
            // has to find the right line. An index behind the space at a line's end is greater
            // than LineEnd, hence the maximum.
            for (var i = 0; i <= text.Value.Length; i++)
                Assert.InRange(text.IndexAt(text.CaretAt(i) + new Vector2(0, 8)), text.LineStart(i), Math.Max(i, text.LineEnd(i)));
        }
    }

    [Fact]
    public void A_text_that_grows_resizes_its_box_at_once_and_the_anchored_side_stays()
    {
        var text = Make("short", 10, 20);
        text.Grow = Grow.Width;
        var left = text.Object.Position.X - text.Object.Width / 2;
        text.Value = "a message that scrolls through a banner";
        // No frame passes between the new value and this check, so the box has to be resized by
        // the setter or when it is read.
        Assert.Equal(MathF.Ceiling(text.PreferredWidth), text.Object.Width);
        Assert.Equal(left, text.Object.Position.X - text.Object.Width / 2, 3);
        text.Grow = Grow.Height;
        text.Object.Width = 100;
        Assert.Equal(MathF.Ceiling(4 * text.LineHeight), text.Object.Height);
    }

    [Fact]
    public void Drawing_an_unchanged_text_allocates_nothing()
    {
        var text = Make("The warehouse holds <color=#005C00>12,500</color> money");
        using var canvas = new SKCanvas(new SKBitmap(200, 100));
        // The text and the canvas are made before the measured action. Repeating the drawing makes
        // even a rare allocation show up.
        Assert.Equal(0, Garbage.Of(() =>
        {
            for (var i = 0; i < 100; i++) text.Draw(canvas, text.Object.Size);
        }));
    }

    /// <summary>
    /// The game's own fonts have no Hebrew letters. As long as boxes are drawn in their place, narrow and wide letters take up the same width.
    /// </summary>
    [Fact]
    public void Names_in_other_scripts_are_written_with_the_systems_fonts_or_as_boxes()
    {
        Text narrow = Make("\u05D9\u05D9\u05D9"), wide = Make("\u05E9\u05E9\u05E9");
        Assert.Equal(narrow.PreferredWidth, wide.PreferredWidth);
        Until(() => narrow.PreferredWidth < wide.PreferredWidth);
        Assert.Equal(SystemHasHebrew, narrow.PreferredWidth < wide.PreferredWidth);
    }

    /// <summary>If the letters appeared one after the other, the text would keep moving.</summary>
    [Fact]
    public void All_letters_from_the_systems_fonts_appear_at_once()
    {
        var text = Make("\u05D0\u05D1\u05D2\u05D3\u05D4\u05D5\u05D6\u05D7");
        var widths = new HashSet<float> { text.PreferredWidth };
        // Add returns true for a width that isn't in the set yet, so this waits for the first
        // change and records it.
        Until(() => widths.Add(text.PreferredWidth));
        // Further frames, with pauses for work in the background, give letters that are late a
        // chance to show up as a third width.
        for (var frame = 0; frame < 30; frame++)
        {
            Thread.Sleep(5);
            stage.Advance(0.02);
            widths.Add(text.PreferredWidth);
        }
        Assert.Equal(SystemHasHebrew ? 2 : 1, widths.Count);
    }

    [Fact]
    public void A_text_that_changes_while_its_fonts_are_searched_gets_the_fonts_for_its_new_letters()
    {
        var text = Make("\u05DA\u05DB");
        // Reading the width makes the text measure its first letters, so that their fonts are
        // already being searched when the value changes.
        _ = text.PreferredWidth;
        text.Value = "\u05DC\u05DD\u05DE";
        var boxes = text.PreferredWidth;
        Until(() => text.PreferredWidth != boxes);
        Assert.Equal(SystemHasHebrew, text.PreferredWidth != boxes);
    }

    /// <summary>Lets the stage go on until a font has been found. Without a font for Hebrew, there is nothing to wait for.</summary>
    private void Until(Func<bool> found) => SpinWait.SpinUntil(() =>
    {
        // The stage has to advance between the checks, as nothing else drives it here. A timeout
        // isn't reported, so callers must check the result themselves.
        stage.Advance(0.02);
        return found();
    }, SystemHasHebrew ? Device.Patience : TimeSpan.FromSeconds(0.2));

    /// <summary>
    /// Systems other than Linux are assumed to have a Hebrew font. The answer is found once and
    /// kept for all tests.
    /// </summary>
    private static bool SystemHasHebrew { get; } = !OperatingSystem.IsLinux() || FindHebrew();

    private static bool FindHebrew()
    {
        // The command lists the installed fonts that cover Hebrew. If it doesn't exist, the
        // shell's complaint goes to the redirected error stream, the output stays empty, and the
        // answer is false.
        using var list = Process.Start(new ProcessStartInfo("sh", ["-c", "fc-list :lang=he"]) { RedirectStandardOutput = true, RedirectStandardError = true });
        return list.StandardOutput.ReadToEnd() != "";
    }
}
