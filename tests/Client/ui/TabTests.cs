/*
 * Checks a row of tabs driven by two CtlMutexContainer objects: one marks the pressed tab by its
 * color, the other shows the page that belongs to it. Open builds the small window from Screen in
 * place of what was on the stage, and the tests then press tabs and read the outcome through
 * Marked and client.Shows.
 */
using System.Text;
using Quorvel.Client;
using Quorvel.Engine;

namespace Quorvel.Tests;

[Collection(ClientTrees.Name)]
public class TabTests
{
    private const string Screen = """
        <Screen name="hereUI">
          <Row name="tabs" rect="0 0 400 36"><Do is="CtlMutexContainer" childrenList="oneTab twoTab" modeSwitchColor="true" />
            <Tab tab="oneTab" page="one" isInitElement="true" /><Tab tab="twoTab" page="two" />
          </Row>
          <Object name="pages" rect="0 36 400 300"><Do is="CtlMutexContainer" childrenList="one two" modeSwitchActive="true" />
            <Object name="one" /><Object name="two" active="false" />
          </Object>
        </Screen>
        """;

    [Fact]
    public void The_pressed_tab_is_marked_and_shows_its_page()
    {
        using var client = Open();
        client.Advance(0.1);
        Assert.Equal((true, false), Marked(client));

        client.Click("hereUI/twoTab");
        Assert.Equal((false, true), Marked(client));
        Assert.Equal((false, true), (client.Shows("hereUI/one"), client.Shows("hereUI/two")));

        // If other code hides the page, a press on its tab shows it again.
        client.Find("hereUI/two").Active = false;
        client.Click("hereUI/twoTab");
        Assert.True(client.Shows("hereUI/two"));
    }

    [Fact]
    public void A_window_that_opens_at_its_second_tab_marks_only_that_tab()
    {
        using var client = Open();
        // This press comes before any time has passed with the window open. The first tab is
        // declared as the initial element, but it must not be marked as well once time advances.
        client.Find("hereUI/twoTab").Get<CtlMutexElement>().OnPointerDown(null);
        client.Advance(0.1);
        Assert.Equal((false, true), Marked(client));
    }

    private static (bool One, bool Two) Marked(TestClient client) =>
        (client.Find("hereUI/oneTab").Get<Image>().Color.Red < 1, client.Find("hereUI/twoTab").Get<Image>().Color.Red < 1);

    private static TestClient Open()
    {
        var client = new TestClient();
        var stage = client.Stage;
        client.UI.Enabled = false;
        foreach (var old in stage.Top.Children.ToList()) old.Destroy();
        var root = new SceneObject(stage, "Root") { Active = false };
        // The empty loop reads the sequence from Build to its end, so that steps done only while
        // reading are finished before Root becomes active.
        foreach (var _ in stage.Screens.Build(root, [("hereUI.xml", Encoding.UTF8.GetBytes(Screen))])) { }
        root.Active = true;
        client.Advance(0.1);
        client.UI.manualLoad();
        client.Find("hereUI").Active = true;
        return client;
    }
}
