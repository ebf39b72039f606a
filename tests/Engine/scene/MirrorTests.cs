/*
 * Checks that boxes, texts, fields and sliders change sides when Screens.FromRight is set and
 * their window has Mirrors on. The constructor makes one such window, 200 wide, and the tests
 * place items in it by their distance from the left and the top. They then switch the language
 * direction on the live stage and compare positions on the screen before and after. Local
 * positions stay unmirrored, so distances are measured with Left.
 */
using System.Numerics;
using Quorvel.Engine;

namespace Quorvel.Tests;

/// <summary>Screens in languages that are read from right to left.</summary>
public class MirrorTests
{
    private readonly Hands hands = new();
    private readonly SceneObject window;

    public MirrorTests()
    {
        window = hands.Box("window", hands.Sheet, 100, 100, 200, 100);
        window.Mirrors = true;
    }

    /// <summary>The distance of a box's left edge from that of the window.</summary>
    private float Left(SceneObject item) => window.FromScreen(item.ScreenPoint(0, 1)).X;

    [Fact]
    public void Everything_in_a_mirrored_window_changes_sides_with_the_language()
    {
        var row = hands.Box("row", window, 10, 0, 100, 20);
        var sign = hands.Box("sign", row, 0, 0, 20, 20);
        var turned = hands.Box("turned", row, 40, 0, 20, 20);
        (turned.Pivot, turned.LocalEuler) = (new Vector2(0, 0.5f), new Vector3(0, 0, 90));
        // The box is placed again because its pivot and angle have changed since it was made.
        turned.PlaceBox(40, 0, 20, 20, Anchor.TopLeft);
        var before = turned.ScreenPoint(1, 0.5f);
        Assert.Equal((10, 10), (Left(row), Left(sign)));
        hands.Stage.Screens.FromRight = true;
        // The row's 10 on the left become 10 on the right: 200 - 10 - 100 = 90. Within the row the
        // sign goes from 0 to 80, which makes 90 + 80 = 170.
        Assert.Equal((90, 170), (Left(row), Left(sign)));
        Assert.Equal(sign, hands.Stage.At(sign.ScreenPoint()));
        Assert.True(turned.ScreenPoint(1, 0.5f).Y < before.Y, "In a mirrored window, a turned box should turn the other way");
        var place = sign.Position;
        sign.Position = new Vector3(place.X - 30, place.Y, 0);
        // Moving the sign 30 to the left on the screen takes it from 170 to 140, but adds 30 to
        // its local X, because local positions count from the other side here.
        Assert.Equal((140, 30), (Left(sign), sign.LocalPosition.X - (row.Width / -2 + 10)));
        // Either switch alone is enough to bring back the usual sides, so both are tried.
        window.Mirrors = false;
        Assert.Equal(10, Left(row));
        window.Mirrors = true;
        hands.Stage.Screens.FromRight = false;
        Assert.Equal(10, Left(row));
    }

    [Theory]
    [InlineData(Align.Left, 0, 180)]
    [InlineData(Align.Center, 90, 90)]
    [InlineData(Align.Right, 180, 0)]
    public void Texts_are_aligned_to_the_other_edge_in_a_mirrored_window(Align align, float left, float mirrored)
    {
        var text = hands.Box("text", window, 0, 0, 200, 20).Add(new Text { Value = "12", Align = align });
        var width = text.PreferredWidth;
        // The numbers in the cases are for a text 20 wide, which leaves 180 of the 200. The
        // formula scales them to the measured width, so the test doesn't depend on the font.
        Assert.Equal(left * (200 - width) / 180, text.CaretAt(0).X, 0.01f);
        hands.Stage.Screens.FromRight = true;
        Assert.Equal(mirrored * (200 - width) / 180, text.CaretAt(0).X, 0.01f);
    }

    [Theory]
    [InlineData("", true)]
    [InlineData("0", true)]
    [InlineData("Name", false)]
    public void The_text_of_a_field_changes_sides_in_a_mirrored_window_only_if_the_hint_has_no_letters(string hint, bool changes)
    {
        var field = hands.Box("field", window, 0, 0, 200, 40).Add(new InputField { Placeholder = hint, Value = "12" });
        var before = field.Caret.X;
        hands.Stage.Screens.FromRight = true;
        // The short value moves nearly across the field of 200, so a shift of more than 100 can't
        // come from a small difference in padding.
        Assert.Equal(changes, field.Caret.X > before + 100);
    }

    [Fact]
    public void A_mirrored_slider_is_filled_from_the_right()
    {
        var slider = hands.Box("slider", window, 0, 0, 200, 20).Add<Slider>();
        hands.Stage.Screens.FromRight = true;
        hands.Do("press slider+60,0; release slider+60,0");
        // The press is 60 to the right of the middle, 40 from the right edge, which is about a
        // fifth of the width.
        Assert.InRange(slider.Value, 0.1f, 0.25f);
        // Tab gives the slider the focus, without which it wouldn't get the arrow key.
        hands.Stage.Keyboard.KeyDown(Key.Tab);
        var before = slider.Value;
        hands.Stage.Keyboard.KeyDown(Key.Left);
        Assert.True(slider.Value > before);
    }
}
