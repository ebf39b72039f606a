/*
 * Checks when a tip appears, when it goes away and that it stays on the screen. The constructor
 * builds an object with a Tip and, on a layer of its own, the hidden box whose text a TipView
 * fills. The tests play action strings through Hands and read the outcome from Shown.
 */
using Quorvel.Engine;

namespace Quorvel.Tests;

public class TipTests
{
    private readonly Hands hands = new();
    private readonly Text text;

    public TipTests()
    {
        hands.Box("chest", hands.Sheet, 10, 100, 40, 40).Add<Tip>().Value = "Treasure chest";
        hands.Box("lid", hands.Box("other", hands.Sheet, 200, 100, 40, 40), 0, 0, 10, 10);
        var view = new SceneObject(hands.Stage, "tips");
        view.Add<Layer>();
        var back = new SceneObject(hands.Stage, "back", view) { Active = false };
        // The text lets the pointer through, so that a tip beneath the mouse doesn't cover the
        // object it belongs to.
        text = new SceneObject(hands.Stage, "text", back).Add<Text>();
        (text.Grow, text.BlocksPointer) = (Grow.Both, false);
        view.Add<TipView>().tipText = text;
        hands.Frames(1);
    }

    /// <summary>
    /// The text may keep an old value while its box is hidden, so only a visible one counts.
    /// </summary>
    private string Shown => text.Object.ActiveInScene ? text.Value : "";

    /// <summary>Each case begins with a list of actions. The action "wait" lets 20 frames pass, which takes two thirds of a second.</summary>
    [Theory]
    [InlineData("move chest; frame", "")]
    [InlineData("move chest; wait", "Treasure chest")]
    [InlineData("move chest; wait; move chest+5,5; wait", "Treasure chest")]
    [InlineData("move chest; wait; move other; frame", "")]
    [InlineData("move chest; wait; press chest; frame", "")]
    [InlineData("move chest; wait; press chest; release chest; wait", "")]
    [InlineData("press chest; release chest; move other; move chest; wait", "Treasure chest")]
    [InlineData("move chest; wait; hide chest; frame; frame", "")]
    public void The_name_of_the_object_that_the_mouse_rests_on_is_shown(string acts, string expected)
    {
        // A single frame is too short for a tip to appear, and 20 are enough. After a press, it
        // stays away until the mouse has left the object and come back.
        hands.Do(acts);
        Assert.Equal(expected, Shown);
    }

    [Fact]
    public void A_tip_stays_in_view()
    {
        hands.Do("move chest; wait");
        var back = text.Object.Parent;
        Assert.True(back.ScreenPoint(0, 0).X >= 0 && back.ScreenPoint(1, 1).Y <= hands.Stage.View.Height);
    }
}
