/*
 * Tests a text field through the stage's keyboard, pointer and clipboard, the way a player would
 * use it. The constructor gives the field the focus, so that whatever is typed reaches it, and
 * puts "clip" on the clipboard. Do() turns short scripts into key presses, and many tests then
 * type "|" to make the position of the caret visible in the value. Where something is measured on
 * the screen, it is taken from the field's Text child. Clicks that don't belong together are kept
 * apart by "wait".
 */
using System.Diagnostics;
using System.Numerics;
using Quorvel.Client;
using Quorvel.Engine;

namespace Quorvel.Tests;

public class InputFieldTests
{
    private readonly Hands hands = new();
    private readonly Keyboard keyboard;
    private readonly InputField field;

    public InputFieldTests()
    {
        keyboard = hands.Stage.Keyboard;
        field = hands.Box("field", hands.Sheet, 0, 0, 200, 40).Add<InputField>();
        hands.Stage.Clipboard.Text = "clip";
        keyboard.Focus(field);
    }

    /// <summary>Presses keys such as "Left", "Shift+Home" or "Ctrl+V", and types whatever is in single quotes, where "_" stands for a space.</summary>
    private void Do(string acts)
    {
        foreach (var act in acts.Split(' ', StringSplitOptions.RemoveEmptyEntries))
        {
            if (act[0] == '\'')
            {
                keyboard.Type(act.Trim('\'').Replace('_', ' '));
                continue;
            }
            // The parts must be names of Key, which is why "Ctrl" is spelled out. Keys go down in
            // the order written, so the modifiers have to come first, and all are held until the
            // last one is down.
            var keys = act.Replace("Ctrl", "Control").Split('+').Select(Enum.Parse<Key>).ToList();
            keys.ForEach(keyboard.KeyDown);
            keys.ForEach(keyboard.KeyUp);
        }
    }

    /// <summary>Windows reports each sign of an emoji as a text of its own.</summary>
    [Theory]
    [InlineData("a🤷\u200D♂\uFE0Fb", "ab")]
    [InlineData("a👩\u200D❤\uFE0F\u200D👨 👍🏽!", "a !")]
    [InlineData("a❤\uFE0F\u200D🔥 ❤\uFE0F🔥!", "a ❤\uFE0F!")]
    [InlineData("🤷♂", "♂")]
    [InlineData("🤷ab", "ab")]
    public void An_emoji_that_is_typed_sign_by_sign_vanishes_whole(string typed, string kept)
    {
        // A joiner (U+200D) ties the sign after it to the emoji before it. Without a joiner the
        // second sign is judged alone, so a male sign that follows a shrugging emoji directly is
        // kept.
        keyboard.Filter = TextFilter.withoutEmoji;
        // Runes keep the two halves of a surrogate pair together.
        foreach (var sign in typed.EnumerateRunes()) keyboard.Type(sign.ToString());
        Assert.Equal(kept, field.Value);
    }

    /// <summary>
    /// Left and Right follow what is seen: in Arabic, Right moves back towards the start of the
    /// value. Emoji joined into one and letters with accents count as one step. Ctrl+Z takes back a
    /// whole word of typing, and does nothing once there is nothing left to undo. Ctrl+Alt+A must
    /// not select everything, because many keyboards type letters such as "ą" that way.
    /// </summary>
    [Theory]
    [InlineData("ab", "Backspace", "a|")]
    [InlineData("ab", "Left 'c'", "ac|b")]
    [InlineData("ab", "Home Delete", "|b")]
    [InlineData("a👨‍👩‍👧e\u0301", "Backspace Backspace", "a|")]
    [InlineData("a👨‍👩‍👧e\u0301", "Left Left Delete", "a|e\u0301")]
    [InlineData("a😀", "Left 'b'", "ab|😀")]
    [InlineData("one two", "Ctrl+Left", "one |two")]
    [InlineData("one  two", "Ctrl+Left Ctrl+Left Ctrl+Right", "one|  two")]
    [InlineData("one, two", "Ctrl+Backspace Ctrl+Backspace", "one|")]
    [InlineData("one two", "Home Ctrl+Delete", "| two")]
    [InlineData("one two", "Ctrl+A 'x'", "x|")]
    [InlineData("one two", "Shift+Ctrl+Left Ctrl+X Home Ctrl+V", "two|one ")]
    [InlineData("one two", "Ctrl+A Ctrl+C End Ctrl+V", "one twoone two|")]
    [InlineData("one", "Ctrl+V", "oneclip|")]
    [InlineData("abc", "Shift+Left Shift+Left Left", "a|bc")]
    [InlineData("abc", "Home Shift+Right Shift+Right Right", "ab|c")]
    [InlineData("abc", "Up 'x' Down 'y'", "xabcy|")]
    [InlineData("", "'o' 'n' 'e' '_' 't' 'w' Ctrl+Z", "one |")]
    [InlineData("", "'o' 'n' 'e' '_' 't' 'w' Ctrl+Z Ctrl+Z Ctrl+Z Ctrl+Z", "|")]
    [InlineData("", "'o' 'n' Backspace Ctrl+Z Ctrl+Z Ctrl+Y", "on|")]
    [InlineData("abc", "Ctrl+A Delete Ctrl+Z End", "abc|")]
    [InlineData("abc", "Ctrl+Alt+A 'ą'", "abcą|")]
    [InlineData("سلام", "'ة'", "سلامة|")]
    [InlineData("سلام", "Backspace Right", "سل|ا")]
    [InlineData("سلام", "Home Left Delete", "س|ام")]
    [InlineData("سلام يا صديق", "Ctrl+Right", "سلام يا |صديق")]
    [InlineData("سلام abc", "Left", "سلام ab|c")]
    [InlineData("سلام abc", "Right", "سلام| abc")]
    [InlineData("سلام 25", "Left", "سلام 2|5")]
    [InlineData("abc سلام", "Right", "abc سلا|م")]
    [InlineData("abc سلام", "Home Right Right Right Right Right", "abc سلا|م")]
    [InlineData("سلام", "Shift+Right Shift+Right Delete", "سل|")]
    [InlineData("سلام", "Ctrl+A Left", "سلام|")]
    public void Keys_type_text_and_move_the_caret(string before, string acts, string after)
    {
        field.Value = before;
        Do(acts);
        // Marks the caret. It would replace a selection, so a script that leaves one loses the
        // selected text here.
        keyboard.Type("|");
        Assert.Equal(after, field.Value);
    }

    /// <summary>
    /// A limit of 0 means none. Otherwise whole letters are counted, so a family emoji is one, and
    /// an accent still fits onto the last letter. Text that was set and is already too long isn't
    /// shortened. Line breaks and tabs become spaces, "\r\n" a single one, and other control
    /// characters vanish.
    /// </summary>
    [Theory]
    [InlineData(3, "a", "bcde", "abc")]
    [InlineData(3, "", "👨‍👩‍👧👨‍👩‍👧👨‍👩‍👧👨‍👩‍👧", "👨‍👩‍👧👨‍👩‍👧👨‍👩‍👧")]
    [InlineData(1, "e", "\u0301", "e\u0301")]
    [InlineData(2, "abcd", "e", "abcd")]
    [InlineData(0, "", "a\r\nb\tc\0\u001b", "a b c")]
    [InlineData(0, "", "a\u2028b", "a b")]
    public void Typed_text_loses_control_characters_and_stays_within_the_limit(int limit, string before, string typed, string after)
    {
        field.Limit = limit;
        field.Value = before;
        keyboard.Type(typed);
        Assert.Equal(after, field.Value);
    }

    [Fact]
    public void Every_change_is_reported_once_except_silent_ones()
    {
        field.Changed += hands.Say;
        field.Value = "a";
        field.Value = "a";
        field.SetSilently("b");
        // Typing "c" is reported as "bc". Backspace at the start changes nothing and so isn't
        // reported.
        Do("'c' Home Backspace");
        // Null is taken as empty text and reported as "".
        field.Value = null;
        Assert.Equal(["a", "bc", ""], hands.Heard);
    }

    [Fact]
    public void The_text_of_a_masked_field_cant_be_read_or_copied()
    {
        field.Masked = true;
        field.Value = "secret";
        // Cutting neither fills the clipboard nor deletes the selection, since the text would
        // otherwise be lost.
        Do("Ctrl+A Ctrl+C Ctrl+X");
        Assert.Equal("clip", hands.Stage.Clipboard.Text);
        Assert.Equal("secret", field.Value);
        Assert.Equal("••••••", field.Object.GetInChildren<Text>().Value);
    }

    [Fact]
    public void Text_that_is_still_being_composed_is_shown_at_the_caret_but_isnt_part_of_the_value()
    {
        var label = field.Object.GetInChildren<Text>();
        field.Placeholder = "name";
        Assert.Equal("name", label.Value);
        field.Value = "ab";
        Do("Left");
        keyboard.Compose("ni", 2);
        Assert.Equal(("anib", "ab"), (label.Value, field.Value));
        // Finished text takes the place of the text being composed instead of following it.
        keyboard.Type("你");
        Assert.Equal(("a你b", "a你b"), (label.Value, field.Value));
        keyboard.Compose("hao", 3);
        // Losing the focus keeps what is being composed: "hao" becomes part of the value.
        keyboard.Focus(null);
        Assert.Equal("a你haob", field.Value);

        keyboard.Focus(field);
        keyboard.Compose("ni", 2);
        // A control character adds nothing to the value, but it still ends the composing, so "ni"
        // disappears from the label.
        keyboard.Type("\u0007");
        Assert.Equal(("a你haob", "a你haob"), (label.Value, field.Value));
    }

    [Fact]
    public void The_mouse_moves_the_caret_and_selects_text()
    {
        field.Value = "one two three four five six seven eight";
        var label = field.Object.GetInChildren<Text>();
        Vector2 Before(int index)
        {
            // Aims one pixel to the right of the caret's place and at half the height of the line.
            // The place is counted downwards from the label's top left corner and the screen
            // upwards, hence the minus.
            var place = label.CaretAt(index);
            return label.Object.ScreenPoint(0, 1) + new Vector2(place.X + 1, -place.Y - label.LineHeight / 2);
        }
        void Click(int index)
        {
            hands.Stage.Pointer.Press(Before(index));
            hands.Stage.Pointer.Release(Before(index));
        }

        // 39 is the length of the text, which is wider than the field. The field scrolls to keep
        // the caret in sight, so the start is hidden until Home is pressed.
        Assert.True(field.Object.Covers(Before(39)), "the caret at the text's end is out of sight");
        Assert.False(field.Object.Covers(Before(0)));
        Do("Home");
        Assert.True(field.Object.Covers(Before(0)));
        Click(4);
        keyboard.Type("|");
        // Lets enough time pass that the next click isn't taken for the second half of a double
        // click.
        hands.Do("wait");
        Click(6);
        // The hand shakes during the second click.
        hands.Stage.Pointer.Press(Before(6));
        // A double click selects the word "two", and a movement of one pixel must not turn that
        // into a selection by dragging.
        hands.Stage.Pointer.Move(Before(6) + Vector2.UnitX);
        hands.Stage.Pointer.Release(Before(6) + Vector2.UnitX);
        Do("Ctrl+C");
        Assert.Equal("two", hands.Stage.Clipboard.Text);
        hands.Do("wait");
        hands.Stage.Pointer.Press(Before(2));
        hands.Stage.Pointer.Move(Before(4));
        hands.Stage.Pointer.Release(Before(4));
        // Typing an empty text must leave the selection alone. Delete then removes the two
        // selected characters, the "e" and the space.
        keyboard.Type("");
        Do("Delete");
        Assert.Equal("on|two three four five six seven eight", field.Value);
        field.Masked = true;
        hands.Do("wait");
        // The field now shows dots, so the place of the click has to be found among the widths of
        // the dots. Index 3 is right after "on|".
        Click(3);
        keyboard.Type("x");
        Assert.StartsWith("on|xtwo", field.Value);
    }

    [Theory]
    [InlineData("سلام")]
    [InlineData("سلام يا abc def 25 صديق (12)")]
    [InlineData("مُحَمَّد لا 7:30!")]
    [InlineData("25 لأ")]
    public void Arabic_looks_the_same_in_a_field_as_everywhere_else(string typed)
    {
        field.Value = typed;
        keyboard.Focus(null);
        var written = field.Object.GetInChildren<Text>();
        // The field gets the raw text and has to shape it itself, while this one gets text that is
        // already shaped. Look, alignment and box are the same, so any difference comes from
        // shaping or order.
        var shown = new SceneObject(hands.Stage, "shown").Add(new Text { Value = ArabicShaper.Shape(typed), Look = written.Look, Align = Align.Right, Wrap = false });
        shown.Object.PlaceBox(0, 0, 400, 40, Anchor.TopLeft);
        written.Align = Align.Right;
        written.Object.PlaceBox(0, 0, 400, 40, Anchor.TopLeft);
        // Because widths are rounded, a letter may be off by a fraction of a pixel.
        Assert.InRange(Pixels(shown).Zip(Pixels(written), (one, other) => Math.Abs(one - other)).Max(), 0, 80);

        static byte[] Pixels(Text text)
        {
            using var bitmap = new SkiaSharp.SKBitmap(400, 40);
            using (var canvas = new SkiaSharp.SKCanvas(bitmap)) text.Draw(canvas, text.Object.Size);
            // Two blank pictures would be equal as well.
            Assert.Contains(bitmap.Bytes, part => part != 0);
            return bitmap.Bytes;
        }
    }

    [Theory]
    [InlineData("سلام")]
    [InlineData("ab سلام cd")]
    [InlineData("سلام ab 25 لا")]
    [InlineData("12 سلام")]
    [InlineData("a👨‍👩‍👧 مُحَمَّد")]
    public void Arrow_keys_and_clicks_can_put_the_caret_next_to_every_letter(string value)
    {
        var label = field.Object.GetInChildren<Text>();
        // The whole text fits, so the label doesn't scroll and positions of the caret can be
        // compared between steps.
        field.Object.Width = 400;
        field.Value = value;
        var letters = new System.Globalization.StringInfo(value).LengthInTextElements;
        // One step more than there are letters, to reach the left end wherever the caret starts
        // and to press Left there once more.
        for (var i = 0; i <= letters; i++) Do("Left");
        for (var i = 0; i < letters; i++)
        {
            var before = CaretX();
            Do("Right");
            // In mixed text the value's order and the order on the screen differ, so progress is
            // measured in pixels. A step that stays in place or jumps back fails.
            Assert.True(CaretX() > before + 1, $"step {i}");
            var x = CaretX();
            // A click just left of the caret's place is still nearest to it and must bring the
            // caret back to exactly there.
            Click(x - 0.5f);
            Assert.Equal(x, CaretX());
        }
        var end = CaretX();
        Do("Right");
        Assert.Equal(end, CaretX());

        float CaretX() => field.Caret.X;
        void Click(float x)
        {
            hands.Do("wait");
            var point = label.Object.ScreenPoint(0, 1) + new Vector2(x, -20);
            hands.Stage.Pointer.Press(point);
            hands.Stage.Pointer.Release(point);
        }
    }

    [Fact]
    public void The_caret_moves_up_and_down_through_the_lines()
    {
        field.Object.Height = 200;
        field.MultiLine = true;
        field.Value = "first line\nx\nthird line";
        // Going up passes the short line "x" and still returns to the far end of the first line,
        // so the column is remembered on the way. Down in the last line followed by Up leads to
        // "x", where "2" and Enter go in front of it. In a field of many lines, Enter breaks the
        // line.
        Do("Up Up '1' End Down Down '3' Down Up Home '2' Enter");
        Assert.Equal("first line1\n2\nx\nthird line3", field.Value);
    }

    /// <summary>Separators in a pasted number are left out, and digits of other scripts become 0 to 9.</summary>
    [Theory]
    [InlineData("1a2", "12")]
    [InlineData("-1,500", "1500")]
    [InlineData("\uFF13\u0664", "34")]
    [InlineData("abc", "")]
    public void A_field_for_numbers_takes_only_digits(string typed, string value)
    {
        field.Digits = true;
        keyboard.Type(typed);
        Assert.Equal(value, field.Value);
    }

    [Fact]
    public void Each_edit_ends_once_even_when_the_field_is_hidden()
    {
        field.EndEdit += hands.Say;
        keyboard.Type("a");
        // Hiding the field ends the first edit with "a". Enter ends the second with "ab" and also
        // takes the focus away, which must not report the end again.
        field.Object.Active = false;
        field.Object.Active = true;
        keyboard.Focus(field);
        Do("'b' Enter");
        Assert.Equal(["a", "ab"], hands.Heard);
        Assert.False(field.HasFocus);
    }

    /// <summary>Chinese has no spaces, so a long message in Chinese is a single word.</summary>
    [Fact]
    public void The_caret_quickly_crosses_a_word_of_any_length()
    {
        // Ctrl+Left has to cross 10,000 letters to get behind "a ", where the "b" then shows up.
        // The limit of one second fails if the effort grows much faster than the length.
        field.Value = "a " + new string('字', 10_000);
        var time = Stopwatch.StartNew();
        Do("Ctrl+Left 'b'");
        Assert.Equal("a b字", field.Value[..4]);
        Assert.InRange(time.Elapsed.TotalSeconds, 0, 1);
    }

    [Fact]
    public void A_field_at_rest_is_redrawn_only_when_the_caret_blinks()
    {
        using var surface = SkiaSharp.SKSurface.Create(new SkiaSharp.SKImageInfo(10, 10));
        var drawn = 0;
        // Lets the stage settle, so that redrawing caused by the setup isn't counted.
        hands.Frames(2);
        for (var i = 0; i < 90; i++)
        {
            hands.Frames(1);
            if (!hands.Stage.NeedsDrawing) continue;
            drawn++;
            // The stage must really be drawn, or it would go on asking for it and each later frame
            // would count.
            hands.Stage.Draw(surface.Canvas);
        }
        // The field has the focus, so its caret blinks. Fewer than 4 drawings in 90 frames would
        // mean that it stands still, and more than 7 that something else causes drawing.
        Assert.InRange(drawn, 4, 7);
    }
}
