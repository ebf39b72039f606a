/*
 * Builds screens from XML made in memory and measures three things on one shared stage: the whole
 * build, one screen's opening and closing, and a single frame. The setup builds all screens once,
 * so that the last two have something to work on. The probe classes at the end are the behaviours
 * that the XML names.
 */
using System.Text;
using BenchmarkDotNet.Attributes;
using Quorvel.Client;
using Quorvel.Engine;

namespace Quorvel.Bench;

/// <summary>
/// Measures how long it takes to build a hundred screens with 40 rows each, to open and close one of them, and to run frames without changes.
/// </summary>
[MemoryDiagnoser, HideColumns("Error", "StdDev")]
public class ScreenBench
{
    private const int Count = 100;

    /// <summary>
    /// Here {i} becomes the number of the file, but the hole around "{i}" in the row's index puts a
    /// literal {i} into the XML, for the template to fill in.
    /// </summary>
    private readonly (string Name, byte[] Content)[] files = [.. Enumerable.Range(0, Count).Select(i => ($"s{i}UI.xml", Encoding.UTF8.GetBytes($"""
        <Screen name="s{i}UI" behaviour="ListProbe">
          <Template name="Line">
            <Panel name="line" style="row" size="560 40" behaviour="RowProbe" index="{"{i}"}">
              <Image name="icon" sprite="btnInfo" rect="4 4 32 32" />
              <Text name="title" rect="44 4 300 16" text="Sure" /><Text name="detail" rect="44 20 300 16" style="small" />
              <Button name="take" style="steel" rect="460 4 92 32" text="Sure" onClick="RowProbe.take" />
            </Panel>
          </Template>
          <Panel style="panel" rect="180 80 600 480">
            <Text name="heading" rect="20 12 560 28" style="title" text="Sure" />
            <Scroll rect="20 70 560 390"><Column name="lines" size="560 390" spacing="4" fitToContent="true"><Repeat template="Line" times="40" /></Column></Scroll>
          </Panel>
        </Screen>
        """)))];

    private readonly Stage stage = new();
    private SceneObject screen;

    /// <summary>
    /// Runs before the first instance is made, so the probe classes are registered before any XML
    /// names them.
    /// </summary>
    static ScreenBench() => Screens.Register(typeof(ScreenBench).Assembly);

    [GlobalSetup]
    public void Open()
    {
        GC.KeepAlive(typeof(GameScene));
        BuildAll();
        screen = stage.Screens.Find("s50UI");
    }

    [Benchmark]
    public void BuildAll()
    {
        // Each run starts by removing what the last one built, so screens don't pile up on the
        // stage. The list is a copy, so destroying objects can't disturb the loop.
        foreach (var old in stage.Top.Children.ToList()) old.Destroy();
        var root = new SceneObject(stage, "Root") { Active = false };
        // The body is empty because going through the sequence is what drives the build.
        foreach (var _ in stage.Screens.Build(root, files)) { }
        // Without this check, a build that stopped at faulty XML could pass for a fast one.
        if (stage.Screens.Faults is [var fault, ..]) throw new InvalidOperationException(fault.ToString());
        root.Active = true;
    }

    [Benchmark]
    public void OpenAndClose()
    {
        // The frame between the two changes makes the stage handle the open screen; otherwise only
        // the switching would be measured.
        screen.Active = true;
        stage.Advance(Clock.FrameLength);
        screen.Active = false;
    }

    [Benchmark]
    public void IdleFrame() => stage.Advance(Clock.FrameLength);
}

public class ListProbe : GameBehaviour
{
    [Scene] public Text heading;
    [Scene("lines")] public RowProbe[] rows;
}

public class RowProbe : GameBehaviour
{
    [Scene] public Image icon;
    [Scene] public Text title;
    [Scene] public Text detail;
    /// <summary>
    /// The name is given because the field is called differently from the "take" object in the XML.
    /// </summary>
    [Scene("take")] public Button button;
    public int index;

    /// <summary>
    /// The target of the button's onClick in the XML. It's empty because no benchmark presses the
    /// button.
    /// </summary>
    public void take() { }
}
