/*
 * Draws the whole stage and measures how bright a grey button is while Hands moves, presses and
 * releases the pointer. The grey has a brightness of 128, so a higher value means hovering and a
 * lower one pressing.
 */
using Quorvel.Engine;
using SkiaSharp;

namespace Quorvel.Tests;

public class ControlLookTests
{
    private static readonly Sprite Grey = new SpriteLibrary([("test", """<Art><Sprite name="grey" size="40 40"><Rect at="0 0 40 40" fill="#808080" /></Sprite></Art>""")]).Get("grey");

    private readonly Hands hands = new();

    private int Brightness(SceneObject box)
    {
        using var bitmap = new SKBitmap(960, 640);
        using var canvas = new SKCanvas(bitmap);
        hands.Stage.Draw(canvas);
        var middle = box.ScreenPoint();
        // The stage counts y upwards and the bitmap counts it downwards, so y is flipped within
        // the height of 640.
        return bitmap.GetPixel((int)middle.X, 640 - (int)middle.Y).Red;
    }

    [Fact]
    public void The_image_of_a_button_shows_its_state()
    {
        var box = hands.Box("b", hands.Sheet, 0, 0, 40, 40);
        box.Add(new Image { Sprite = Grey });
        var button = box.Add<Button>();
        Assert.Equal(128, Brightness(box));
        hands.Do("move b");
        Assert.InRange(Brightness(box), 135, 150);
        hands.Do("press b");
        Assert.InRange(Brightness(box), 95, 110);
        hands.Do("move b+100,0");
        Assert.NotEqual(ControlState.Pressed, button.State);
        hands.Do("move b; release b");
        Assert.Equal(ControlState.Hover, button.State);
        // The pointer is still over the button, yet its image loses the highlight.
        button.Interactable = false;
        Assert.Equal(128, Brightness(box));
    }
}
