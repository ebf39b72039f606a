/*
 * Presses, drags, pinches and scrolls named boxes on a stage and checks which objects are told,
 * and in which order. The constructor builds the same boxes for each test, and the nested
 * behaviours write one line per event to hands.Heard, such as "a down", for the tests to compare.
 * Input is mostly given as text for hands.Do. Several rules depend on how long ago something was
 * pressed or disappeared, so the number of frames between two actions matters.
 */
using System.Numerics;
using Quorvel.Engine;

namespace Quorvel.Tests;

public class PointerTests
{
    private readonly Hands hands = new();

    /// <summary>
    /// Puts the name of its object before each event, so that one list can show who was told.
    /// </summary>
    private abstract class Teller(Hands hands) : Behaviour
    {
        protected void Say(string what) => hands.Say($"{Object.Name} {what}");
    }

    private sealed class Presses(Hands hands) : Teller(hands), IPointerDown, IPointerUp, IPointerClick
    {
        public void OnPointerDown(PointerEvent pointer) => Say("down");
        public void OnPointerUp(PointerEvent pointer) => Say("up");
        public void OnPointerClick(PointerEvent pointer) => Say("click");
    }

    private sealed class Drags(Hands hands) : Teller(hands), IPointerDrag, IPointerScroll
    {
        public void OnDragStart(PointerEvent pointer) => Say("start");
        public void OnDrag(PointerEvent pointer) => Say("drag");
        public void OnDragEnd(PointerEvent pointer) => Say("end");
        /// <summary>
        /// A Pinch of exactly 1 stands for a plain scroll, so wheel and pinch arrive through the
        /// same method and are told apart here.
        /// </summary>
        public void OnScroll(PointerEvent pointer) => Say(pointer.Pinch == 1 ? "scroll" : pointer.Pinch > 1 ? "grow" : "shrink");
    }

    private sealed class Hovers(Hands hands) : Teller(hands), IPointerHover
    {
        public void OnPointerEnter(PointerEvent pointer) => Say("enter");
        public void OnPointerExit(PointerEvent pointer) => Say("exit");
    }

    /// <summary>Makes a panel with buttons and a list, and a map that can be dragged and zoomed.</summary>
    public PointerTests()
    {
        var panel = Add("panel", hands.Sheet, 0, 0, 400, 400);
        Add("a", panel, 20, 20, 100, 40).Add<Button>();
        Add("b", panel, 20, 80, 100, 40).Add<Button>();
        var off = Add("off", panel, 20, 140, 100, 40);
        // A disabled button takes the press but passes it neither to its own Presses nor to the
        // panel behind. The same goes for a press on the icon inside it.
        off.Add<Button>().Interactable = false;
        hands.Box("picture", panel, 20, 200, 100, 40);
        hands.Box("offIcon", off, 0, 0, 40, 40);

        var list = hands.Box("list", panel, 200, 20, 100, 200);
        list.Add<ScrollView>();
        // The content is 1000 high in a list of 200, which leaves 800 to scroll. The tests use
        // that number to turn VerticalPosition into a distance.
        var content = hands.Box("content", list, 0, 0, 100, 1000);
        Add("row", content, 0, 20, 100, 60);
        Add("greyRow", content, 0, 100, 100, 60).Add<Button>().Interactable = false;

        var map = hands.Box("map", hands.Sheet, 500, 0, 400, 400);
        map.Add(new Drags(hands));
        // The city can't be dragged itself, so its drags go to the map. The unit has its own Drags
        // and keeps them.
        Add("city", map, 100, 100, 100, 100);
        Add("unit", map, 250, 100, 100, 100).Add(new Drags(hands));
    }

    private SceneObject Add(string name, SceneObject parent, float x, float y, float width, float height)
    {
        var box = hands.Box(name, parent, x, y, width, height);
        box.Add(new Presses(hands));
        return box;
    }

    /// <summary>
    /// For a button outside the list, the down comes at once, and the up follows even if the button
    /// is hidden or the stage loses the focus, but not if the button is destroyed. A click also
    /// needs the pointer to be on the button at the release, where "a+55,0", 5 outside a box 100
    /// wide, is still near enough. Where a button was just hidden, a press reaches nothing at
    /// first, and the panel behind only after a wait.
    /// </summary>
    [Theory]
    [InlineData("press a; release a", "a down, a up, a click")]
    [InlineData("press a; move b; release b", "a down, a up")]
    [InlineData("press a; move b; move a; release a", "a down, a up, a click")]
    [InlineData("press picture; release picture", "panel down, panel up, panel click")]
    [InlineData("press off; release off", "")]
    [InlineData("press offIcon; release offIcon", "")]
    [InlineData("press a; hide a; release a", "a down, a up")]
    [InlineData("press a; destroy a; release a; press b; release b", "a down, b down, b up, b click")]
    [InlineData("press a; hide panel; release a", "a down, a up")]
    [InlineData("press a; unfocus; release a; press b; release b", "a down, a up, b down, b up, b click")]
    [InlineData("press a; press b; release b", "a down, a up, b down, b up, b click")]
    [InlineData("release a; move a", "")]
    [InlineData("press a; release a; press a; release a", "a down, a up, a click, a down, a up, a click")]
    [InlineData("press a; release a; hide a; press a; release a", "a down, a up, a click")]
    [InlineData("press a; release a; hide a; wait; press a; release a", "a down, a up, a click, panel down, panel up, panel click")]
    // An object in a list isn't pressed until the pointer is released, and not at all if the list was dragged in between.
    [InlineData("press row; release row", "row down, row up, row click")]
    // The hand that presses may shake.
    [InlineData("press row; move row+0,8; release row+0,4", "row down, row up, row click")]
    [InlineData("press a+48,0; move a+55,0; release a+55,0", "a down, a up, a click")]
    [InlineData("press row; move row+0,20; move row; release row", "")]
    [InlineData("press row; hide row; release row", "")]
    [InlineData("press row; destroy row; release row", "")]
    [InlineData("press row; unfocus", "")]
    [InlineData("press greyRow; release greyRow", "")]
    // A drag goes to the pressed object or, if that can't be dragged, to the nearest parent that can.
    [InlineData("press city; release city", "city down, city up, city click")]
    [InlineData("press city; move a; release b", "city down, map start, map drag, map end, city up")]
    [InlineData("press unit; move map; release a", "unit down, unit start, unit drag, unit end, unit up")]
    [InlineData("press map; move a; unfocus; move b; release b", "map start, map drag, map end")]
    [InlineData("press map; move a; hide map; move b; release b", "map start, map drag, map end")]
    [InlineData("press map; move a; destroy map; move b; release b", "map start, map drag")]
    // Fingers: the first one presses and drags, and two together pinch.
    [InlineData("press a 1; press b 2; release b 2; release a 1", "a down, a up, a click")]
    [InlineData("press a 1; press b 2; release a 1; release b 2", "a down, a up, a click")]
    [InlineData("press city 1; press map 2; move map+0,-150 2; release map 2; release city 1", "city down, city up, map grow")]
    // A finger that stays down can pinch again with one that is put down anew. This is measured from their new places, and isn't a click.
    [InlineData("press map+100,0 1; press map 2; move map+200,0 1; release map+200,0 1; press map+50,0 1; move map+51,0 1; move map+90,0 1; release map+90,0 1; release map 2",
        "map grow, map grow")]
    [InlineData("press map 1; move map+20,0 1; press map+40,0 2; move map+80,0 2; move map+50,0 2; release map+50,0 2; move map 1; release map 1",
        "map start, map drag, map end, map grow, map shrink, map start, map drag, map end")]
    [InlineData("wheel city", "map scroll")]
    [InlineData("wheel a", "")]
    public void Events_reach_the_right_object(string acts, string heard)
    {
        // Two fingers pinch only over something that takes it, here the map. On a and b the second
        // finger is ignored and the first still clicks, whichever is lifted first. On the map the
        // second finger ends the press or drag that was going on, so the city gets an up but no
        // click. Once one of the two is lifted, the other can start a new drag.
        hands.Do(acts);
        Assert.Equal(heard, string.Join(", ", hands.Heard));
    }

    /// <summary>The list can't know at first whether the hand only shakes. Once it does, it must neither jump nor stay behind.</summary>
    [Fact]
    public void A_list_that_is_dragged_slowly_catches_up_with_the_pointer_without_a_jump()
    {
        var (list, moved, fastest) = (hands.Sheet.Child("panel/list").Get<ScrollView>(), 0f, 0f);
        hands.Do("press list");
        for (var at = 2; at <= 60; at += 2)
        {
            hands.Do($"move list+0,{at}; frame");
            // VerticalPosition is 1 at the top and falls to 0 over 800, so this is the distance
            // scrolled so far.
            var now = (1 - list.VerticalPosition) * 800;
            (moved, fastest) = (now, Math.Max(fastest, now - moved));
        }
        Assert.InRange(moved, 59, 60);
        // The hand moves by 2 in each step. The list may move by up to twice that while it makes
        // up for what it missed at first.
        Assert.InRange(fastest, 2, 4.01);
    }

    [Theory]
    [InlineData("press list; move list+0,50; move list+0,90; wait; release list+0,90", 90)]
    [InlineData("wheel list; wait", 64)]
    public void A_list_can_be_scrolled_even_with_the_pointer_on_a_disabled_button(string acts, float moved)
    {
        hands.Do(acts);
        // 90 of 800 gives 1 - 0.1125 = 0.8875, and the wheel's 64 gives 0.92.
        Assert.Equal(1 - moved / 800, hands.Sheet.Child("panel/list").Get<ScrollView>().VerticalPosition, 0.001);
    }

    [Fact]
    public void With_Ctrl_held_the_wheel_works_like_a_pinch()
    {
        hands.Stage.Keyboard.KeyDown(Key.Control);
        // The wheel turns by -1, which means shrink while Ctrl is held, and a Pinch of 1.2 means
        // grow. The city handles neither, so the map is told each time.
        hands.Do("wheel city");
        hands.Stage.Keyboard.KeyUp(Key.Control);
        hands.Do("wheel city");
        hands.Stage.Pointer.Pinch(hands.Place("city"), 1.2f);
        Assert.Equal(["map shrink", "map scroll", "map grow"], hands.Heard);
    }

    [Fact]
    public void Each_press_and_release_reaches_observers_first_and_then_its_object_even_if_an_observer_throws()
    {
        var pointer = hands.Stage.Pointer;
        pointer.Pressed += p => hands.Say($"saw {p.Pressed?.Name}");
        // The "a down" in the result proves that this exception doesn't keep the press from its
        // object.
        pointer.Pressed += _ => throw new InvalidOperationException("expected by this test");
        pointer.Released += _ => hands.Say("saw release");
        // Observers also see the press on the disabled button, which is told nothing itself.
        // Losing the focus counts as a release.
        hands.Do("press a; release a; press off; unfocus");
        Assert.Equal(["saw a", "a down", "saw release", "a up", "a click", "saw off", "saw release"], hands.Heard);
    }

    [Fact]
    public void A_click_may_destroy_the_panel_of_the_pressed_button()
    {
        var a = hands.Sheet.Child("panel/a");
        // The panel goes away while the click on its button is still being handled. The next press
        // has to work all the same.
        a.Get<Button>().Click += () => hands.Sheet.Child("panel").Destroy();
        hands.Do("press a; release a; press city; release city");
        Assert.Equal(["a down", "a up", "a click", "city down", "city up", "city click"], hands.Heard);
    }

    [Fact]
    public void Clicks_in_quick_succession_are_counted()
    {
        var counts = new List<int>();
        hands.Stage.Pointer.Pressed += p => counts.Add(p.Clicks);
        // The third press is long.
        hands.Do("press a; release a; move a+1,0; frame; press a+1,0; release a; press a; wait; release a; press a; release a; wait; press a; release a; press b; release b");
        // The long third press doesn't break the series, so the next one counts as 4. The wait
        // after that starts again at 1, and so does the change to b.
        Assert.Equal([1, 2, 3, 4, 1, 1], counts);
    }

    [Fact]
    public void Hover_follows_objects_that_move_under_a_resting_mouse()
    {
        var city = hands.Sheet.Child("map/city");
        city.Add(new Hovers(hands));
        hands.Do("move city; frame; frame");
        city.Active = false;
        // The mouse isn't moved here, so the exit has to come from the frame alone.
        hands.Frames(1);
        city.Active = true;
        // The city is 100 high, so a shift of 200 takes it clear of the pointer, and no enter
        // follows although it is shown again.
        city.LocalPosition += new Vector3(0, 200, 0);
        hands.Frames(1);
        city.LocalPosition -= new Vector3(0, 200, 0);
        hands.Frames(1);
        hands.Do("press city; release city; press city 1; release city 1");
        // The exit comes last, after the finger's own press and release.
        Assert.Equal("city enter, city exit, city enter, city down, city up, city click, city down, city up, city click, city exit", string.Join(", ", hands.Heard));
    }

    /// <summary>A message in front of the map disappears just before the player presses it.</summary>
    [Theory]
    [InlineData(0, "")]
    [InlineData(15, "city down, city up, city click")]
    public void A_press_that_comes_a_moment_too_late_doesnt_reach_the_object_behind(int framesLater, string heard)
    {
        // It has the place and size of the city, which is at 500 + 100 across, and lies in front
        // because it was added later.
        var message = Add("message", hands.Sheet, 600, 100, 100, 100);
        hands.Do("move message; frame");
        message.Active = false;
        // With 0 the press comes one frame after the message has gone and is dropped. With 15 it
        // comes after 16 frames and counts.
        hands.Frames(1 + framesLater);
        hands.Do("press city; release city");
        Assert.Equal(heard, string.Join(", ", hands.Heard));
    }

    /// <summary>
    /// A message disappears while the mouse is still moving toward it. If the player presses right afterwards, he meant the message, so the press
    /// doesn't count. It does count if an earlier press made the message disappear.
    /// </summary>
    [Theory]
    [InlineData("", 1, "")]
    [InlineData("", 20, "city down, city up, city click")]
    [InlineData("press b; release b; ", 1, "b down, b up, b click, city down, city up, city click")]
    public void Where_an_object_has_disappeared_by_itself_nothing_can_be_pressed_for_half_a_second(string before, int framesLater, string heard)
    {
        var message = Add("message", hands.Sheet, 600, 100, 100, 100);
        message.Add(new Passing());
        // The pointer ends on a, not on the message, so the block can't depend on the pointer
        // having rested on what disappeared.
        hands.Do($"frame; {before}move a");
        message.Active = false;
        hands.Frames(framesLater);
        hands.Do("press city; release city");
        Assert.Equal(heard, string.Join(", ", hands.Heard));
    }

    /// <summary>A click opens a question, and the button for one of its answers appears right under the pointer.</summary>
    [Theory]
    [InlineData("", "a click")]
    [InlineData("wait; ", "a click, answer click")]
    public void The_second_half_of_a_double_click_doesnt_answer_the_question_that_the_first_half_opened(string between, string heard)
    {
        // The panel starts at 0, 0 of the sheet, so the answer takes the exact place of a and
        // covers it once it is shown.
        var answer = Add("answer", hands.Sheet, 20, 20, 100, 40);
        answer.Active = false;
        hands.Sheet.Child("panel/a").Get<Button>().Click += () => answer.Active = true;
        hands.Do($"press a; release a; frame; {between}press a; release a; frame; press a; release a");
        // Distinct merges repeated clicks, so it doesn't matter how many of the later presses
        // reach the answer.
        Assert.Equal(heard, string.Join(", ", hands.Heard.Where(static told => told.EndsWith("click", StringComparison.Ordinal)).Distinct()));
    }

    [Fact]
    public void Pointer_events_allocate_nothing()
    {
        // The places are worked out beforehand because Place splits strings, which allocates.
        var (a, b, map) = (hands.Place("a"), hands.Place("b"), hands.Place("map"));
        // These two would build a string for each event they report, and that would be counted.
        hands.Sheet.Child("panel/a").Get<Presses>().Enabled = false;
        hands.Sheet.Child("map").Get<Drags>().Enabled = false;
        void Play()
        {
            var pointer = hands.Stage.Pointer;
            pointer.Move(b);
            pointer.Press(a);
            pointer.Move(b);
            pointer.Release(a);
            pointer.Scroll(map, Vector2.One);
            pointer.Press(map, 1);
            pointer.Press(a, 2);
            pointer.Move(b, 2);
            pointer.Release(b, 2);
            pointer.Release(map, 1);
            hands.Stage.Advance(Clock.FrameLength);
        }
        Assert.Equal(0, Garbage.Of(() =>
        {
            for (var i = 0; i < 50; i++) Play();
        }));
    }
}
