/*
 * Tests single widgets and animations on a bare Stage, without a whole client. Build makes a small
 * screen from a piece of XML, and Pass lets time go by frame by frame. After a value is changed, a
 * test advances the stage by one frame before it measures, so that the layout can follow.
 */
using System.Runtime.CompilerServices;
using System.Text;
using Quorvel.Client;
using Quorvel.Engine;

namespace Quorvel.Tests;

public class CountingView : LiveView
{
    /// <summary>
    /// Counts the calls of updateUI, so that a test can see when LiveView decides to update.
    /// </summary>
    public int looks;

    public override void updateUI() => looks++;
}

public class WidgetTests
{
    private readonly Stage stage = new();

    [Fact]
    public void A_live_view_is_updated_once_per_period_and_after_each_press_and_release()
    {
        var view = new SceneObject(stage, "view").Add(new CountingView { period = 1 });
        stage.Advance(Clock.FrameLength);
        var first = view.looks;
        Pass(0.5);
        Assert.Equal(first, view.looks);
        stage.Pointer.Press(new(5, 5));
        Pass(Clock.FrameLength);
        Assert.Equal(first + 1, view.looks);
        stage.Pointer.Release(new(5, 5));
        Pass(1.1);
        // Two more updates: one for the release, and one because the period of 1 second ends
        // within these 1.1.
        Assert.Equal(first + 3, view.looks);
    }

    [Fact]
    public void A_banner_is_fully_visible_again_each_time_it_is_shown()
    {
        var root = new SceneObject(stage, "Root");
        root.Add<UIEngine>().Enabled = false;
        var item = new SceneObject(stage, "banner", root) { Active = false };
        var back = item.Add<Image>();
        // A value other than 1 shows that the picture's own opacity comes back, not simply full
        // opacity.
        back.Alpha = 0.8f;
        item.Add(new AnimFadeOut { obj1 = back });
        for (var time = 0; time < 2; time++)
        {
            item.Active = true;
            Pass(1);
            Assert.Equal(0.8f, back.Alpha);
            Pass(2);
            Assert.False(item.Active);
        }
    }

    /// <summary>The mark that pulses during a war must not stay visible after the war.</summary>
    [Fact]
    public void A_picture_hidden_in_mid_pulse_comes_back_as_it_was_before_the_pulse()
    {
        var item = new SceneObject(stage, "mark");
        var mark = item.Add<Image>();
        mark.Alpha = 0;
        var pulse = item.Add(new AnimColorSin { allowAnimA = true, allowAnim = true });
        Pass(0.5);
        Assert.NotEqual(0, mark.Alpha);
        // The picture is hidden while the pulse is still allowed, so the pulse gets no chance to
        // end properly.
        item.Active = false;
        pulse.allowAnim = false;
        item.Active = true;
        Pass(0.5);
        Assert.Equal(0, mark.Alpha);
    }

    [Fact]
    public void A_long_name_is_cut_to_leave_space_for_the_players_flag_and_level()
    {
        Build("""<Person flag="nation" who="name" level="lv" size="200 24" />""");
        var (flag, name, level) = (stage.Find("nation"), stage.Find("name").Get<Text>(), stage.Find("lv").Get<Text>());
        (name.Value, level.Value) = ("Fox", "Lv. 12");
        stage.Advance(Clock.FrameLength);
        Assert.Equal(name.PreferredWidth, name.Object.Width, 1f);
        name.Value = "Maximilian von und zu Hohenlohe";
        stage.Advance(Clock.FrameLength);
        // The name gets what the others leave, less two gaps of 8. A flag of 24 and a level of 50
        // would leave it 110. Without the flag, one gap goes too.
        Assert.Equal(200, flag.Width + name.Object.Width + level.Object.Width + 16);
        flag.Active = false;
        stage.Advance(Clock.FrameLength);
        Assert.Equal(200, name.Object.Width + level.Object.Width + 8);
    }

    [Fact]
    public void A_chat_message_is_as_tall_as_its_text_and_the_players_own_messages_are_on_the_right()
    {
        Build("""<Column size="792 300"><ChatLine name="line" flag="nation" who="name" level="lv" time="time" words="words" /></Column>""");
        var (line, words) = (stage.Find("line"), stage.Find("words").Get<Text>());
        words.Value = "Yes.";
        stage.Advance(Clock.FrameLength);
        var (height, left) = (line.Height, line.Children[0].LocalPosition.X);
        words.Value = string.Join(' ', Enumerable.Repeat("The war ends tonight.", 6));
        line.Get<Speech>().Show(own: true, paid: false);
        stage.Advance(Clock.FrameLength);
        Assert.Equal(height + words.LineHeight, line.Height, 2f);
        // The player's own message moves right by 152, the space that a width of 640 leaves in a
        // row of 792.
        Assert.Equal(left + 792 - 640, line.Children[0].LocalPosition.X);
    }

    private void Build(string element)
    {
        // Makes sure that the client module's initializer has run before the screen is built.
        // Repeated calls do nothing.
        RuntimeHelpers.RunModuleConstructor(typeof(GameScene).Module.ModuleHandle);
        string[] widgets = ["Person.xml", "ChatLine.xml"];
        var root = new SceneObject(stage, "Root");
        // The empty loop walks through the whole sequence, since a lazy one does its work only
        // while it is read.
        foreach (var _ in stage.Screens.Build(root, [.. widgets.Select(name => (name, Resources.Bytes("Screens/" + name))), ("hereUI.xml", Encoding.UTF8.GetBytes($"<Screen name=\"hereUI\">{element}</Screen>"))])) { }
        stage.Screens.Find("hereUI").Active = true;
    }

    private void Pass(double seconds)
    {
        // Part of a frame counts as a whole one. The tolerance keeps a rounding error from adding
        // another.
        for (var left = seconds; left > 1e-9; left -= Clock.FrameLength) stage.Advance(Clock.FrameLength);
    }
}
