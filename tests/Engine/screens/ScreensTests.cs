/*
 * Builds screens from small XML texts held in memory and checks what comes out: filled fields,
 * translated texts, called operations, box sizes, templates and reported faults. Apart from the
 * test that arranges the stage between building steps, the tests go through Load, which builds
 * under an inactive root, activates it and returns the faults; then they look objects up by path.
 * The behaviours at the top are what the XML names, so their member names must match the XML.
 * xUnit makes a new instance for each test, so each has its own stage, while the behaviours are
 * registered once, in the static constructor.
 */
using System.Text;
using Quorvel.Engine;

namespace Quorvel.Tests;

public class LoginProbe : Behaviour
{
    /// <summary>
    /// Without a name in the attribute, the field's own name is looked up, so renaming this field
    /// would break the link to the XML element.
    /// </summary>
    [Scene] public SceneObject nameTitle;
    [Scene("nameTitle")] public Text nameTitleText;
    /// <summary>
    /// Filled with the RowProbe of each row under "accounts", in the order in which the rows were
    /// made.
    /// </summary>
    [Scene("accounts")] public List<RowProbe> rows;
    /// <summary>
    /// The login XML has no object of this name. Optional turns that into null instead of a fault.
    /// </summary>
    [Scene(Optional = true)] public SceneObject hint;
    /// <summary>
    /// Names another screen rather than an object inside this one, so it can only be filled if that
    /// screen is loaded too.
    /// </summary>
    [Scene] public SceneObject otherUI;

    public bool isAccountAdd;
    public int[] prices;
    public List<string> log = [];

    public void close() => log.Add("close");

    /// <summary>
    /// The XML supplies the number in brackets, as in choose(7). Leaving it out, or writing
    /// something that is not a whole number, is a fault.
    /// </summary>
    public void choose(int number) => log.Add($"choose {number}");

    /// <summary>
    /// The XML lists this under onChanged without brackets and that must load without a fault,
    /// whereas choose without a value under onClick is one.
    /// </summary>
    public void changed(bool value) => log.Add($"changed {value}");
}

public class RowProbe : Behaviour
{
    [Scene] public Text title;

    public int index;
    public SceneObject target;
    public LoginProbe ctl;
}

/// <summary>
/// Throws while it is being made, to show that one failing behaviour becomes a fault and does not
/// end the whole build.
/// </summary>
public class BrokenProbe : Behaviour
{
    public BrokenProbe() => throw new InvalidOperationException("not today");
}

public class ScreensTests
{
    /// <summary>
    /// Must run before any screen is built, because the XML refers to the behaviours by their bare
    /// class names.
    /// </summary>
    static ScreensTests() => Screens.Register(typeof(ScreensTests).Assembly);

    /// <summary>
    /// The template's {i} is the number of the repetition and {aim} comes from the Repeat element,
    /// so the second row gets index 1 and the target "otherUI/goal". This screen needs the one
    /// below: without it, otherUI and the row targets can't be found.
    /// </summary>
    private const string Login = """
        <Screen name="loginUI" behaviour="LoginProbe" isAccountAdd="true" prices="1 2 3">
          <Template name="row">
            <Panel name="row" size="100 20" behaviour="RowProbe" index="{i}" target="otherUI/{aim}" ctl="loginUI"><Text name="title" /></Panel>
          </Template>
          <Panel name="form" rect="280 140 400 320">
            <Text name="nameTitle" rect="24 20 100%-48 24" />
            <Button name="loginBtn" rect="100%-44 8 32 32" onClick="LoginProbe.close LoginProbe.choose(7) otherUI.show" />
            <Toggle name="sound" rect="0 60 40 20" onChanged="LoginProbe.changed LoginProbe.close" />
            <Column name="accounts" rect="24 264 352 48"><Repeat template="row" times="3" aim="goal" /></Column>
          </Panel>
        </Screen>
        """;

    private const string Other = """<Screen name="otherUI"><Object name="goal"><Object name="title" /></Object></Screen>""";

    private readonly Stage stage = new();

    /// <summary>
    /// Returns the faults instead of asserting that there are none, so that tests of broken XML can
    /// use it too. Each file name matters: it appears in the faults, and for a template it is the
    /// name by which the template is used.
    /// </summary>
    private IReadOnlyList<ScreenFault> Load(params (string Name, string Text)[] files)
    {
        var root = new SceneObject(stage, "Root") { Active = false };
        // Build works step by step as its result is enumerated, so the empty loop is what gets the
        // screens built.
        foreach (var _ in stage.Screens.Build(root, files.Select(f => (f.Name, Encoding.UTF8.GetBytes(f.Text))))) { }
        root.Active = true;
        return stage.Screens.Faults;
    }

    /// <summary>
    /// The stage goes on drawing while screens are being built. So when a screen is checked for duplicate names, its lists may already have scroll bars,
    /// and all vertical scroll bars have the same name.
    /// </summary>
    [Fact]
    public void Lists_that_get_scroll_bars_while_screens_are_being_built_cause_no_faults()
    {
        var root = new SceneObject(stage, "Root") { Active = false };
        // Each list is 50 high with content 90 high, so both need a vertical bar.
        const string lists = """<Screen name="otherUI" behaviour="RowProbe"><Text name="title" /><Scroll size="50 50"><Object size="50 90" /></Scroll><Scroll size="50 50"><Object size="50 90" /></Scroll></Screen>""";
        // Arranging after each building step is what lets the bars appear before the check for
        // duplicate names.
        foreach (var _ in stage.Screens.Build(root, [("otherUI.xml", Encoding.UTF8.GetBytes(lists))])) stage.Arrange();
        // Makes sure that a bar really was made. Otherwise the check for faults would prove
        // nothing.
        Assert.NotNull(stage.Screens.Find("otherUI/(verticalBar)"));
        Assert.Empty(stage.Screens.Faults);
    }

    /// <summary>
    /// Load has already activated the root, yet the screen itself must still be inactive when its
    /// fields are checked. The path "loginUI/nameTitle" leaves out the form in between, so names
    /// are found at any depth within a screen.
    /// </summary>
    [Fact]
    public void A_screens_fields_and_lists_are_filled_before_it_is_shown()
    {
        Assert.Empty(Load(("loginUI.xml", Login), ("otherUI.xml", Other)));
        var screen = stage.Screens.Find("loginUI");
        Assert.False(screen.Active);
        var login = screen.Get<LoginProbe>();
        Assert.Same(stage.Screens.Find("loginUI/nameTitle"), login.nameTitle);
        Assert.Same(login.nameTitle.Get<Text>(), login.nameTitleText);
        Assert.Same(stage.Screens.Find("otherUI"), login.otherUI);
        // The running game searches for objects by name, too, so this must not allocate anything.
        Assert.Equal(0, Garbage.Of(() => stage.Screens.Find("otherUI")));
        Assert.Null(login.hint);
        Assert.True(login.isAccountAdd);
        Assert.Equal([1, 2, 3], login.prices);
        Assert.Equal([0, 1, 2], login.rows.Select(r => r.index));
        Assert.Equal(["row0", "row1", "row2"], login.rows.Select(r => r.Object.Name));
        // Three rows each contain a "title", and each row must get its own. The title's parent is
        // compared with the row's object to show that.
        Assert.All(login.rows, r => Assert.Equal(("goal", login, r.Object), (r.target.Name, r.ctl, r.title.Object.Parent)));
    }

    /// <summary>
    /// The object "later" is hidden while the language changes, and its text is read only after it
    /// is shown. So it doesn't matter whether hidden texts are translated at once or when they
    /// appear.
    /// </summary>
    [Fact]
    public void All_texts_from_a_screens_file_are_translated_again_when_the_language_changes()
    {
        Assert.Empty(Load(("hereUI.xml", """<Screen name="hereUI"><Text name="title" text="Hello" /><Input name="field" placeholder="Name" /><Object name="later"><Text text="Bye" /></Object></Screen>""")));
        var (here, later) = (stage.Screens.Find("hereUI"), stage.Screens.Find("hereUI/later"));
        (here.Active, later.Active) = (true, false);
        stage.Screens.Translate = key => "de:" + key;
        stage.Screens.ShowTexts();
        Assert.Equal(("de:Hello", "de:Name"), (stage.Screens.Find("hereUI/title").Get<Text>().Value, stage.Screens.Find("hereUI/field").Get<InputField>().Placeholder));
        later.Active = true;
        Assert.Equal("de:Bye", later.GetInChildren<Text>().Value);
    }

    /// <summary>
    /// The value stays "20,000" while Arrange removes the comma from what is shown. The narrower
    /// width proves that the text is measured again and no earlier measurement is kept.
    /// </summary>
    [Fact]
    public void Numbers_are_written_as_in_the_new_language_when_the_language_changes()
    {
        Assert.Empty(Load(("hereUI.xml", """<Screen name="hereUI"><Text name="gold" wrap="false" /></Screen>""")));
        var gold = stage.Screens.Find("hereUI/gold").Get<Text>();
        gold.Value = "20,000";
        var width = gold.PreferredWidth;
        stage.Screens.Arrange = static (text, _) => text.Replace(",", "");
        stage.Screens.ShowTexts();
        Assert.True(gold.PreferredWidth < width);
    }

    /// <summary>
    /// The log must match exactly, so a wrong order or a repeated call fails. The third operation,
    /// otherUI.show, leaves no entry in the log and is seen by the other screen becoming active.
    /// </summary>
    [Fact]
    public void A_click_calls_the_buttons_operations_from_the_first_to_the_last()
    {
        Load(("loginUI.xml", Login), ("otherUI.xml", Other));
        var login = stage.Screens.Find("loginUI").Get<LoginProbe>();
        stage.Screens.Find("loginUI/loginBtn").Get<Button>().OnPointerClick(stage.Pointer.Event);
        Assert.Equal(["close", "choose 7"], login.log);
        Assert.True(stage.Screens.Find("otherUI").Active);
    }

    [Fact]
    public void Boxes_change_with_the_size_of_the_window()
    {
        Load(("loginUI.xml", Login), ("otherUI.xml", Other));
        stage.View.Resize(1200, 640);
        var form = stage.Screens.Find("loginUI/form");
        Assert.Equal((1200, 400), (form.Parent.Width, form.Width));
        // Positions run from the parent's centre to the box's centre, with y upwards: 640 / 2 -
        // (140 + 320 / 2) = 20. The x of 0 means that the form stays centred in a window 1200
        // wide, although 280 + 400 / 2 is only 480.
        Assert.Equal(new(0, 20, 0), form.LocalPosition);
        // 100% is the width of the form, not of the window: 400 - 48 = 352.
        Assert.Equal(352, stage.Screens.Find("loginUI/nameTitle").Width);
        // The button's left edge is at 400 - 44 = 356 and its centre at 372, which is 172 to the
        // right of the form's centre at 200.
        Assert.Equal(new(200 - 44 + 16, 160 - 8 - 16, 0), stage.Screens.Find("loginUI/loginBtn").LocalPosition);
    }

    [Theory]
    [InlineData(3, "there is no element Buton: did you mean \"Button\"?", "<Buton />")]
    [InlineData(3, "colour: no such attribute: did you mean \"color\"?", "<Panel colour=\"red\" />")]
    [InlineData(4, "rect: \"a\" is not a length", "<Panel\nrect=\"a 0 1 1\" />")]
    [InlineData(3, "there is no behaviour CtlNothing", "<Panel behaviour=\"CtlNothing\" />")]
    [InlineData(3, "index: \"x\" is not a whole number", "<Panel><Do is=\"RowProbe\" index=\"x\" /><Text name=\"title\" /></Panel>")]
    [InlineData(3, "RowProbe.title: there is no \"title\"", "<Panel behaviour=\"RowProbe\" />")]
    [InlineData(3, "RowProbe.title: \"title\" has no Text", "<Panel behaviour=\"RowProbe\"><Panel name=\"title\" /></Panel>")]
    [InlineData(5, "\"title\" is already used as a name on line 4", "<Panel behaviour=\"RowProbe\">\n<Text name=\"title\" />\n<Text name=\"title\" /></Panel>")]
    [InlineData(3, "target: there is no \"guideUI/tab\"", "<Panel behaviour=\"RowProbe\" target=\"guideUI/tab\"><Text name=\"title\" /></Panel>")]
    [InlineData(3, "onClick: no RowProbe on", "<Button onClick=\"RowProbe.press\" />")]
    [InlineData(3, "onClick: LoginProbe has no operation press", "<Button onClick=\"LoginProbe.press\" />")]
    [InlineData(3, "onClick: there is no \"nowhere\"", "<Button onClick=\"nowhere.show\" />")]
    [InlineData(3, "onClick: \"x\" is not a whole number", "<Button onClick=\"LoginProbe.choose(x)\" />")]
    [InlineData(3, "onClick: LoginProbe.choose wants a value", "<Button onClick=\"LoginProbe.choose\" />")]
    [InlineData(3, "onPress: no such attribute", "<Button onPress=\"LoginProbe.close\" />")]
    [InlineData(3, "template: there is no template \"rwo\": did you mean \"row\"?", "<Repeat template=\"rwo\" times=\"2\" />")]
    [InlineData(3, "aim: the template wants a value", "<Repeat template=\"row\" times=\"2\" />")]
    [InlineData(4, "", "<Panel>\n</Pannel>")]
    public void Faults_are_reported_with_file_and_line(int line, string message, string element)
    {
        // The objects nameTitle and accounts satisfy the required fields of LoginProbe, so the
        // inserted element causes the only fault. The odd braces produce a literal {aim} in the
        // interpolated string, which gives the template a value that its user must supply.
        var faults = Load(("loginUI.xml", Login), ("otherUI.xml", Other), ("badUI.xml", $"""
            <Screen name="badUI" behaviour="LoginProbe"><Template name="row"><Panel name="{'{'}aim{'}'}" /></Template>
            <Object name="nameTitle"><Do is="Text" /></Object><Object name="accounts"><Object behaviour="RowProbe"><Text name="title" /></Object></Object>
            {element}
            </Screen>
            """));
        var fault = Assert.Single(faults);
        Assert.Equal(("badUI.xml", line), (fault.File, fault.Line));
        Assert.StartsWith(message, fault.Message);
    }

    [Fact]
    public void Broken_files_are_reported_and_leave_the_others_intact()
    {
        var faults = Load(("badUI.xml", "<Screen name=\"badUI\">\n<Panel"), ("worseUI.xml", "<Screen name=\"worseUI\"><Object behaviour=\"BrokenProbe\" /><Text name=\"left\" /></Screen>"), ("otherUI.xml", Other));
        Assert.Equal([("badUI.xml", 2), ("worseUI.xml", 1)], faults.Select(f => (f.File, f.Line)));
        Assert.Equal("BrokenProbe can't be made: not today", faults[1].Message);
        Assert.NotNull(stage.Screens.Find("worseUI/left"));
        Assert.NotNull(stage.Screens.Find("otherUI/goal"));
    }

    /// <summary>
    /// The faulty template badRow is not reported by Load, only when it is instantiated, and then
    /// through the exception. The screen's own list must neither lose its entry nor gain that one.
    /// </summary>
    [Fact]
    public void Faults_found_in_a_screens_file_stay_listed_when_objects_are_added_to_the_scene_later()
    {
        Load(("badUI.xml", """<Screen name="badUI"><Text txt="" /></Screen>"""), ("row.xml", "<Panel />"), ("badRow.xml", """<Panel behaviour="Nobody" />"""));
        stage.Templates.Instantiate("row");
        Assert.Single(Assert.Throws<ScreenException>(() => stage.Templates.Instantiate("badRow")).Faults);
        Assert.Equal("badUI.xml", Assert.Single(stage.Screens.Faults).File);
    }

    /// <summary>
    /// The file name Popup.xml makes Popup usable as an element. Its attributes replace the names
    /// in braces, and its children take the place of Content. The second use has no children and
    /// must not show those of the first.
    /// </summary>
    [Fact]
    public void A_template_gets_the_values_and_the_content_of_the_element_that_uses_it()
    {
        Assert.Empty(Load(
            ("Popup.xml", """<Panel name="{title}" rect="{rect}"><Text name="heading" rect="0 0 100% 40" /><Object name="inside" rect="0 40 100% 100%-40"><Content /></Object></Panel>"""),
            ("oneUI.xml", """<Screen name="oneUI"><Popup title="one" rect="10 10 200 100" active="false"><Text name="own" /></Popup></Screen>"""),
            ("twoUI.xml", """<Screen name="twoUI"><Popup title="two" rect="10 10 300 100" /></Screen>""")));
        Assert.False(stage.Screens.Find("oneUI/one").Active);
        // The text has no rect and fills the object around it, which leaves out the heading: 200
        // wide and 100 - 40 = 60 high.
        Assert.Equal(new(200, 60), stage.Screens.Find("oneUI/one/own").Size);
        Assert.Equal(300, stage.Screens.Find("twoUI/two/heading").Width);
        Assert.Null(stage.Screens.Find("twoUI/own"));
    }
}
