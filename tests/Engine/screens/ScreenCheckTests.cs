/*
 * Checks the tool that looks for faults in the game's screens. The tests write small screens as
 * XML, build them under an inactive root, and compare the faults that ScreenCheck collects, with
 * their file and line. CheckReferences looks at how screens and fields refer to each other,
 * CheckNames goes through the tree, and Look examines a shown screen, so the root is activated
 * before Look is called. The probes at the top are behaviours that the XML names, and they provoke
 * certain faults or stand for valid uses.
 */
using System.Runtime.CompilerServices;
using System.Text;
using Quorvel.Client;
using Quorvel.Engine;

namespace Quorvel.Tests;

/// <summary>
/// Throws as soon as its object is shown, to check that the failure is reported at the element that
/// names the behaviour.
/// </summary>
public class FailingProbe : Behaviour
{
    public override void OnEnabled() => throw new InvalidOperationException("no data");
}

public class GuestProbe : Behaviour
{
    /// <summary>
    /// Set by the attribute of the same name in the XML. This reference is what keeps cellarUI from
    /// being reported as never opened.
    /// </summary>
    public SceneObject target;

    /// <summary>
    /// One screen exists and the other doesn't. Optional is therefore needless for atticUI, which
    /// is reported, but right for stableUI, which isn't.
    /// </summary>
    [Scene(Optional = true)] public SceneObject atticUI, stableUI;
}

public class ScreenCheckTests
{
    /// <summary>
    /// Runs once before the first test of this class, as screens can't be built until sprites and
    /// behaviours are known.
    /// </summary>
    static ScreenCheckTests()
    {
        // This makes the game's sprites and sounds available.
        RuntimeHelpers.RunModuleConstructor(typeof(GameScene).Module.ModuleHandle);
        // The probes are declared in this assembly, and the XML refers to them by name.
        Screens.Register(typeof(ScreenCheckTests).Assembly);
    }

    [Fact]
    public void Fields_that_are_needlessly_optional_are_reported_and_so_are_screens_that_nothing_opens()
    {
        var stage = new Stage();
        var root = new SceneObject(stage, "Root") { Active = false };
        (string, string)[] files =
        [
            ("hallUI", """<Button onClick="yardUI.show" /><Object behaviour="GuestProbe" target="cellarUI" />"""), ("yardUI", """<Button onClick="hallUI.show" />"""),
            ("cellarUI", ""), ("atticUI", ""), ("gardenUI", """<Button onClick="gardenUI.hide" />"""),
        ];
        // Build does its work while it is enumerated, so the empty loop is needed to run it to its
        // end.
        foreach (var _ in stage.Screens.Build(root, files.Select(f => (f.Item1 + ".xml", Encoding.UTF8.GetBytes($"<Screen name=\"{f.Item1}\">{f.Item2}</Screen>"))))) { }
        var check = new ScreenCheck(stage);
        check.CheckReferences();
        // hallUI and yardUI open each other, and the probe refers to cellarUI and atticUI.
        // gardenUI has just a button that hides it, which doesn't count as opening. The faults are
        // sorted, so the order in which they were found doesn't matter.
        Assert.Equal(["atticUI.xml:1: atticUI is there: take Optional off GuestProbe.atticUI", "gardenUI.xml:1: name: nothing opens gardenUI, or refers to it"],
            check.Faults.Select(fault => fault.ToString()).Order(StringComparer.Ordinal));
    }

    /// <summary>A text may be too long on only one of the many screens that use its template, and there only in one look, such as "poor" or "rich".</summary>
    [Fact]
    public void A_fault_in_a_template_is_reported_with_the_look_and_the_line_of_the_screen_that_uses_it()
    {
        var stage = new Stage();
        var root = new SceneObject(stage, "Root") { Active = false };
        (string, string)[] files =
        [
            ("Reason.xml", "<Panel>\n<Sentence />\n</Panel>"), ("Sentence.xml", """<Text rect="0 0 40 16" text="A long sentence" />"""),
            ("hereUI.xml", "<Screen name=\"hereUI\">\n<Object>\n<Reason />\n</Object></Screen>"),
        ];
        foreach (var _ in stage.Screens.Build(root, files.Select(f => (f.Item1, Encoding.UTF8.GetBytes(f.Item2))))) { }
        root.Active = true;
        var check = new ScreenCheck(stage) { Language = "EN" };
        // The text is too long in both looks, but one fault is expected, with the name of the look
        // in which it was first found.
        foreach (var look in new[] { "hereUI poor", "hereUI rich" })
        {
            check.LookName = look;
            check.Look(stage.Screens.Find("hereUI"));
        }
        var fault = Assert.Single(check.Faults).ToString();
        // The first place is the line in the innermost template. The one at the end is the line of
        // the Reason element in the screen, two templates further out. The needed size between
        // them depends on the font and is left open.
        Assert.StartsWith("Sentence.xml:1: rect: \"A long sentence\" (EN) needs ", fault);
        Assert.EndsWith(", used at hereUI.xml:3 (in the look \"hereUI poor\")", fault);
    }

    /// <summary>
    /// An empty fault means that the element must pass. Many of these cases differ from a faulty
    /// one in a single detail, such as wrap="false" or a tip, and so mark the limit of a rule. Some
    /// faults follow from sums: two panels of 60 need 120 in a row of 100, and a button at 980
    /// begins beyond a view 960 wide. A text counts as covered by a later panel beside it, but not
    /// if the text is in an object of its own.
    /// </summary>
    [Theory]
    [InlineData("""<Image sprite="palace9" />""", "sprite: there is no sprite \"palace9\": did you mean \"palace")]
    [InlineData("""<Panel style="cart" />""", "style: there is no style \"cart\": did you mean \"card\"?")]
    [InlineData("""<Button style="steel" sound="blick" text="go" onClick="hereUI.hide" />""", "sound: there is no sound \"blick\"")]
    [InlineData("""<Text text="Nowhere" />""", "there is no text Nowhere")]
    [InlineData("""<Object behaviour="FailingProbe" />""", "FailingProbe failed: InvalidOperationException: no data")]
    [InlineData("""<Text rect="0 0 40 16" text="A long sentence" />""", "rect: \"A long sentence\" (EN) needs ")]
    [InlineData("""<Object active="false"><Text rect="0 0 40 16" text="A long sentence" /></Object>""", "rect: \"A long sentence\" (EN) needs ")]
    [InlineData("""<Object><Image rect="0 0 30 20" /><Text name="who" rect="40 0 90 20" richText="false" /></Object>""", "wrap: an Arabic name would stand far from the picture on the left of who")]
    [InlineData("""<Object><Image rect="0 0 30 20" /><Text name="who" rect="40 0 90 20" richText="false" wrap="false" /></Object>""", "")]
    [InlineData("""<Row rect="0 0 100 20"><Panel name="a" size="60 20" /><Panel name="b" size="60 20" /></Row>""", "rect: b (EN) has no room")]
    [InlineData("""<Button name="go" text="go" style="steel" rect="0 0 80 40" />""", "onClick: nothing happens when go is pressed")]
    [InlineData("""<Button name="go" sprite="btnInfo" rect="0 0 40 40" onClick="hereUI.hide" />""", "tip: go has neither words nor a tip")]
    [InlineData("""<Button name="go" sprite="btnInfo" rect="0 0 40 40" tip="About" onClick="hereUI.hide" />""", "")]
    [InlineData("""<Object><Do is="Dialog" accept="go" cancel="go" /><Input name="count" rect="0 0 80 40" /><Button name="go" style="steel" rect="100 0 80 40" text="go" onClick="hereUI.hide" /></Object>""", "count is in a window that Enter closes")]
    [InlineData("""<Object><Do is="Dialog" cancel="go" /><Input rect="0 0 80 40" /><Button name="go" style="steel" rect="100 0 80 40" text="go" onClick="hereUI.hide" /></Object>""", "")]
    [InlineData("""<Button name="go" style="steel" rect="980 0 80 40" text="go" onClick="hereUI.hide" />""", "rect: go can't be pressed: it lies outside the view")]
    [InlineData("""<Object><Button name="go" style="steel" rect="0 0 80 40" text="go" onClick="hereUI.hide" /><Panel name="lid" rect="0 0 200 200" /></Object>""", "rect: go can't be pressed: it is covered by Root/hereUI/(Object)/lid")]
    [InlineData("""<Object><Text rect="0 0 80 16" text="Name" /><Text rect="20 4 80 16" text="Price" /></Object>""", "rect: \"Name\" (EN) can't be read: \"Price\" is written over it")]
    [InlineData("""<Object><Text rect="0 0 80 16" text="Name" /><Panel name="lid" rect="20 0 80 40" /></Object>""", "rect: \"Name\" (EN) can't be read: it is covered by Root/hereUI/(Object)/lid")]
    [InlineData("""<Object><Text rect="0 0 80 16" text="Name" /><Panel rect="0 0 80 40" /></Object>""", "rect: \"Name\" (EN) can't be read: it is covered by")]
    [InlineData("""<Object><Object><Text rect="0 0 80 16" text="Name" /></Object><Panel rect="0 0 80 40" /></Object>""", "")]
    [InlineData("""<Scroll rect="0 0 100 40"><Column size="100 90"><Panel active="false" /></Column></Scroll>""", "rect: the list is empty, and nothing says so")]
    [InlineData("""<Object><Text rect="0 0 100 40" text="None yet" /><Scroll rect="0 0 100 40"><Column size="100 90"><Panel active="false" /></Column></Scroll></Object>""", "")]
    [InlineData("""<Scroll rect="0 0 100 40"><Column size="100 90" fitToContent="true"><Repeat times="2"><Button name="b{i}" style="steel" size="90 40" text="go" onClick="hereUI.hide" /></Repeat></Column></Scroll>""", "")]
    public void Faults_are_reported_at_the_right_element(string element, string fault)
    {
        var stage = new Stage();
        // The check is made before the screen is built, because Translate reports to it and
        // failures may occur as early as that.
        var check = new ScreenCheck(stage);
        stage.Screens.Translate = key =>
        {
            if (key == "Nowhere") check.Report($"there is no text {key}");
            // Texts are shown as their keys, so the cases can use any words without a table of
            // translations.
            return key;
        };
        var root = new SceneObject(stage, "Root") { Active = false };
        foreach (var _ in stage.Screens.Build(root, [("hereUI.xml", Encoding.UTF8.GetBytes($"<Screen name=\"hereUI\">\n{element}\n</Screen>"))])) { }
        // Showing the tree triggers OnEnabled, in which FailingProbe throws.
        root.Active = true;

        check.Language = "EN";
        check.CheckNames(stage.Top);
        check.Look(stage.Screens.Find("hereUI"));
        if (fault == "") Assert.Empty(check.Faults);
        else
        {
            // Exactly one fault is allowed, so an element mustn't set off a second rule by
            // accident. When adding a case, give it all that the other rules ask for.
            var found = Assert.Single(check.Faults);
            Assert.Equal(("hereUI.xml", 2), (found.File, found.Line));
            // Just the beginning is compared, since some messages go on with measured sizes or
            // suggestions.
            Assert.StartsWith(fault, found.Message);
        }
    }
}
