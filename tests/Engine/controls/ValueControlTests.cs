/*
 * Each test puts a control on the sheet, sends it input through Hands and also sets its properties
 * from code. The Changed handlers write every report to hands.Heard, so comparing that list at the
 * end shows missing reports as well as surplus ones.
 */
using System.Numerics;
using Quorvel.Engine;

namespace Quorvel.Tests;

/// <summary>Tests toggles and sliders: when they report a new value, and how the player moves a slider.</summary>
public class ValueControlTests
{
    private readonly Hands hands = new();

    [Fact]
    public void A_toggle_reports_changes_by_the_player_and_by_code()
    {
        var toggle = hands.Box("t", hands.Sheet, 0, 0, 100, 30).Add<Toggle>();
        toggle.Changed += on => hands.Say(on ? "on" : "off");
        hands.Do("press t; release t");
        toggle.Value = true;
        toggle.SetSilently(false);
        toggle.Value = true;
        toggle.Interactable = false;
        hands.Do("press t; release t");
        // One report comes from the click and one from the assignment after the silent reset.
        // Setting the value it already has, SetSilently and a click while disabled add nothing.
        Assert.Equal(["on", "on"], hands.Heard);
    }

    [Fact]
    public void A_slider_reports_changes_by_the_player_and_by_code()
    {
        var slider = hands.Box("s", hands.Sheet, 0, 0, 200, 30).Add<Slider>();
        slider.Style = "";
        slider.Changed += value => hands.Say(value.ToString("0.##", System.Globalization.CultureInfo.InvariantCulture));
        // The pointer starts from the middle of 200 units, so 50 to the right gives 0.5 + 50 / 200
        // = 0.75. Both places beyond the end give 1, which is reported once.
        hands.Do("press s+50,0; move s+60,0; move s+999,400; move s+990,0; release s");
        slider.Value = 1;
        slider.Value = 0.5f;
        slider.SetSilently(0.2f);
        // NaN is turned into the lowest value, 0.
        slider.Value = float.NaN;
        Assert.Equal(["0.75", "0.8", "1", "0.5", "0"], hands.Heard);
    }

    [Fact]
    public void A_slider_keeps_to_its_limits_and_to_whole_numbers_in_whatever_order_its_properties_are_set()
    {
        var item = new SceneObject(hands.Stage, "s", hands.Sheet) { Active = false };
        item.PlaceBox(0, 0, 200, 30, Anchor.TopLeft);
        // Value is set while the range is still 0 to 1, but 7.4 must survive until Max and Min are
        // known, and is then rounded to 7.
        var slider = item.Add(new Slider { Value = 7.4f, Max = 10, Min = 5, Whole = true });
        item.Active = true;
        Assert.Equal(7, slider.Value);
        slider.Changed += value => hands.Say(value.ToString(System.Globalization.CultureInfo.InvariantCulture));
        slider.Value = 99;
        slider.Max = 8;
        // A wider range doesn't bring back the 10 from before, so nothing is reported and the key
        // starts from 8.
        slider.Max = 20;
        hands.Stage.Keyboard.KeyDown(Key.Tab);
        hands.Stage.Keyboard.KeyDown(Key.Left);
        Assert.Equal(["10", "8", "7"], hands.Heard);
    }

    [Fact]
    public void Dragging_a_slider_in_a_list_doesnt_scroll_the_list()
    {
        var view = hands.Box("view", hands.Sheet, 0, 0, 200, 100);
        view.Add<ScrollView>();
        var content = hands.Box("content", view, 0, 0, 200, 400);
        var slider = hands.Box("s", content, 0, 0, 200, 30).Add<Slider>();
        hands.Do("press s; move s+80,0; release s+80,0");
        // The drag should lead to about 0.5 + 80 / 200 = 0.9.
        Assert.InRange(slider.Value, 0.85f, 1);
        Assert.Equal(1, view.Get<ScrollView>().VerticalPosition);
    }
}
