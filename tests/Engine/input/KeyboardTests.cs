/*
 * Sends key and pointer events to a stage and checks which control gets the focus, the typed text
 * or the press. Buttons made by Add write their name to hands.Heard when clicked, so that list
 * shows which ones were pressed and in which order. Hit presses keys together, and Tour repeats
 * that and records where the focus went. xUnit makes a new instance for each test, so no focus or
 * held key carries over.
 */
using Quorvel.Engine;

namespace Quorvel.Tests;

public class KeyboardTests
{
    private readonly Hands hands = new();
    private readonly Keyboard keyboard;

    public KeyboardTests() => keyboard = hands.Stage.Keyboard;

    private T Add<T>(string name, SceneObject parent, float x, float y) where T : Control, new()
    {
        var control = hands.Box(name, parent, x, y, 100, 30).Add<T>();
        if (control is Button button) button.Click += () => hands.Say(name);
        return control;
    }

    /// <summary>
    /// The keys go down in the given order and up in reverse, so that with Shift and Tab, Shift is
    /// held for as long as Tab is down.
    /// </summary>
    private void Hit(params Key[] keys)
    {
        foreach (var key in keys) keyboard.KeyDown(key);
        foreach (var key in keys.Reverse()) keyboard.KeyUp(key);
    }

    private string Tour(int steps, params Key[] keys)
    {
        var names = new List<string>();
        for (var i = 0; i < steps; i++)
        {
            Hit(keys);
            names.Add(keyboard.Focused?.Object.Name ?? "none");
        }
        return string.Join(" ", names);
    }

    [Fact]
    public void Tab_moves_in_reading_order_through_all_controls_that_can_be_reached()
    {
        var sheet = hands.Sheet;
        Add<Button>("low", sheet, 0, 400);
        Add<Button>("right", sheet, 300, 5);
        Add<Button>("left", sheet, 0, 0);
        Add<Button>("off", sheet, 150, 0).Interactable = false;
        Add<Button>("hidden", sheet, 150, 100).Object.Active = false;
        Add<Button>("covered", sheet, 600, 0);
        // It is added after the covered button and spans 590 to 790, so it hides that button at
        // 600 to 700.
        hands.Box("cover", sheet, 590, 0, 200, 100);
        var view = hands.Box("view", sheet, 0, 100, 120, 100);
        view.Add<ScrollView>();
        var rows = hands.Box("rows", view, 0, 0, 100, 400);
        Add<Button>("row1", rows, 0, 0);
        Add<Button>("row2", rows, 0, 340);

        // The right button is 5 lower than the left one but still counts as the same line. The
        // rows stay together at the place of their view, so row2 comes before the low button
        // although it begins at 100 + 340 = 440, below the other's 400. The sixth step wraps
        // round.
        Assert.Equal("left right row1 row2 low left", Tour(6, Key.Tab));
        Assert.Equal("low row2", Tour(2, Key.Shift, Key.Tab));
        // row2 began 340 down in a view 100 high, so the focus must have scrolled it into sight.
        Assert.True(view.Covers(rows.Child("row2").ScreenPoint()));
    }

    [Fact]
    public void In_a_mirrored_screen_Tab_moves_from_right_to_left()
    {
        hands.Stage.Screens.FromRight = true;
        hands.Sheet.Mirrors = true;
        // Button 1 is placed at 200, 0 and button 2 at 0, 100. Mirrored, the even numbers stand on
        // the right, where each line begins.
        foreach (var at in (int[])[0, 1, 2, 3]) Add<Button>($"{at}", hands.Sheet, at % 2 * 200, at / 2 * 100);
        Assert.Equal("0 1 2 3 0", Tour(5, Key.Tab));
    }

    [Fact]
    public void The_topmost_dialog_keeps_the_focus_and_receives_Enter_and_Escape()
    {
        Add<Button>("behind", hands.Sheet, 0, 0);
        var first = OpenDialog("first", 200);
        Assert.Equal("firstYes firstNo firstYes", Tour(3, Key.Tab));
        var second = OpenDialog("second", 240);
        Assert.Null(keyboard.Focused);
        Hit(Key.Enter);
        Hit(Key.Escape);
        // The dialog opened without a focus, so the first Tab goes to secondYes and the second to
        // secondNo. Enter then presses the focused secondNo, not the Accept button.
        Assert.Equal("secondNo", Tour(2, Key.Tab).Split(' ')[1]);
        Hit(Key.Enter);
        second.Active = false;
        // The focus returns to where it was when the second dialog opened.
        Assert.Equal("firstYes", keyboard.Focused?.Object.Name);
        first.Destroy();
        Assert.Equal("behind", Tour(1, Key.Tab));
        Hit(Key.Space);
        Assert.Equal(["secondYes", "secondNo", "secondNo", "behind"], hands.Heard);
    }

    /// <summary>The dialog opens by itself, for example because the game has to wait for its server.</summary>
    [Theory, InlineData(false), InlineData(true)]
    public void Whoever_was_typing_goes_on_after_a_dialog_has_come_and_gone(bool byKeys)
    {
        var field = Add<InputField>("line", hands.Sheet, 0, 0);
        if (byKeys) Hit(Key.Tab);
        else hands.Do("press line; release line");
        keyboard.Type("Helo");
        // The cursor now stands before the "o", so the "l" typed at the end makes "Hel" + "l" +
        // "o". What is typed during the dialog is dropped.
        Hit(Key.Left);
        var dialog = OpenDialog("wait", 200);
        keyboard.Type("lost");
        dialog.Active = false;
        keyboard.Type("l");
        Assert.Equal("Hello", field.Value);
    }

    private SceneObject OpenDialog(string name, float x)
    {
        var panel = hands.Box(name, hands.Sheet, x, 100, 300, 200);
        var yes = Add<Button>($"{name}Yes", panel, 10, 10);
        var no = Add<Button>($"{name}No", panel, 150, 10);
        panel.Add(new Dialog { Accept = yes, Cancel = no });
        return panel;
    }

    [Fact]
    public void A_button_looks_pressed_only_while_the_key_that_presses_it_is_down()
    {
        var panel = OpenDialog("quit", 200);
        var (yes, no) = (panel.Child("quitYes").Get<Button>(), panel.Child("quitNo").Get<Button>());
        keyboard.KeyDown(Key.Escape);
        Assert.Equal(ControlState.Pressed, no.State);
        keyboard.KeyUp(Key.Escape);
        Assert.NotEqual(ControlState.Pressed, no.State);
        // The game also calls PressByKey when no key is down.
        yes.PressByKey();
        Assert.NotEqual(ControlState.Pressed, yes.State);
        Assert.Equal(["quitNo", "quitYes"], hands.Heard);
    }

    [Fact]
    public void A_click_on_a_button_first_ends_the_edit_of_a_field()
    {
        var field = Add<InputField>("name", hands.Sheet, 0, 0);
        Add<Button>("login", hands.Sheet, 0, 100);
        field.EndEdit += text => hands.Say($"text {text}");
        hands.Do("press name; release name");
        keyboard.Type("anna");
        hands.Do("press login; release login");
        Assert.Equal(["text anna", "login"], hands.Heard);
    }

    [Fact]
    public void Enter_in_a_field_ends_its_edit_and_presses_the_dialogs_button()
    {
        var panel = OpenDialog("log", 200);
        var field = Add<InputField>("name", panel, 10, 100);
        field.EndEdit += text => hands.Say($"text {text}");
        keyboard.Focus(field);
        keyboard.Type("anna");
        Hit(Key.Enter);
        Assert.Equal(["text anna", "logYes"], hands.Heard);
    }

    [Fact]
    public void The_focus_is_marked_only_after_it_was_moved_by_keys()
    {
        var button = Add<Button>("a", hands.Sheet, 0, 0);
        hands.Do("press a; release a");
        Assert.True(button.HasFocus);
        Assert.False(button.ShowsFocus);
        Hit(Key.Space);
        // The one event comes from the click: Space does nothing while the focus isn't marked.
        Assert.Single(hands.Heard);
        Hit(Key.Tab);
        Assert.True(button.ShowsFocus);
        keyboard.KeyDown(Key.Space);
        // A second KeyDown without a KeyUp, as from a key that repeats, must not add a second
        // click.
        keyboard.KeyDown(Key.Space);
        Assert.Equal(ControlState.Pressed, button.State);
        keyboard.KeyUp(Key.Space);
        Assert.Equal(2, hands.Heard.Count);
        hands.Do("press a; release a");
        Assert.False(button.ShowsFocus);
    }

    [Fact]
    public void Held_direction_keys_take_effect_gradually_but_never_while_the_player_types()
    {
        var field = Add<InputField>("name", hands.Sheet, 0, 0);
        keyboard.KeyDown(Key.D);
        keyboard.KeyDown(Key.Down);
        hands.Frames(1);
        Assert.InRange(keyboard.Horizontal, 0.1f, 0.5f);
        hands.Frames(10);
        Assert.Equal((1, -1), (keyboard.Horizontal, keyboard.Vertical));
        keyboard.KeyDown(Key.Left);
        hands.Frames(10);
        // D and Left are both down and cancel each other out.
        Assert.Equal(0, keyboard.Horizontal);
        keyboard.Focus(field);
        hands.Frames(1);
        Assert.Equal(0, keyboard.Vertical);
        keyboard.Focus(null);
        hands.Do("unfocus");
        // Ten frames give a key that still counted as held enough time to show up in Vertical.
        hands.Frames(10);
        Assert.False(keyboard.IsDown(Key.D));
        Assert.Equal(0, keyboard.Vertical);
    }

    [Fact]
    public void Keys_that_no_control_uses_are_passed_on_as_shortcuts()
    {
        var field = Add<InputField>("chat", hands.Sheet, 0, 0);
        keyboard.Pressed += key =>
        {
            hands.Say(key.ToString());
            keyboard.Focus(field);
        };
        // The T that opens the chat isn't typed into it.
        keyboard.KeyDown(Key.T);
        keyboard.Type("t");
        keyboard.KeyUp(Key.T);
        keyboard.KeyDown(Key.T);
        keyboard.Type("t");
        keyboard.KeyUp(Key.T);
        // The first "t" belongs to the key that moved the focus here and is dropped. The second
        // arrives while the field has the focus, so it is typed and raises no shortcut.
        Assert.Equal("t", field.Value);
        Assert.Equal(["T"], hands.Heard);
    }
}
