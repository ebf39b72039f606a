/*
 * Drives the help manager by hand: toast queues a text of a certain kind, and Until alternates one
 * frame of the client with one call of update until the wanted text is on the screen. The client's
 * database is replaced by one that holds just an empty helpDisable, in which a kind is recorded
 * once it is switched off.
 */
using Quorvel.Client;
using Quorvel.Engine;

namespace Quorvel.Tests;

[Collection(ClientTrees.Name)]
public sealed class HelpTests : IDisposable
{
    private readonly TestClient client = new();

    public HelpTests() => client.Game.d.db = new XSONObject("""{"playerInfo":{"helpDisable":{}}}""");

    public void Dispose() => client.Dispose();

    private HelpManager Help => client.Game.hpm;

    private string Shown => client.Shows("helpToaster") ? client.Text("helpToaster/helpToasterText") : null;

    [Fact]
    public void Help_texts_are_shown_one_after_the_other_and_each_kind_can_be_switched_off()
    {
        Help.toast("one", "a", 1);
        Help.toast("two", "b", 0);
        Help.toast("three", "a", 5);
        Until("one");
        Until("two");
        Until("three");

        // "three" is on the screen now, so the click switches off its kind, "a". That is why
        // "four", of the same kind, doesn't even enter the queue.
        client.Click("helpToaster/disableHelp");
        Until(null);
        Help.toast("four", "a", 1);
        Assert.Empty(Help.toastQueue);
        Assert.True(client.Game.d.db["playerInfo"]["helpDisable"]["a"].b);
    }

    [Fact]
    public void A_popup_removes_all_help_texts()
    {
        Help.toast("one", "a", 2);
        Help.toast("two", "b", 2);
        Until("one");

        client.UI.setPopupUI(client.Find("infoPopup"), "");
        Assert.Null(Shown);
        Assert.Empty(Help.toastQueue);

        // The popup has removed the text, so there is no kind left to switch off and nothing may
        // be recorded.
        Help.disableHelp();
        Assert.Equal(0, client.Game.d.db["playerInfo"]["helpDisable"].Count);
    }

    private void Until(string text)
    {
        // A null text waits until the toaster is hidden, and a text that is already shown returns
        // without a frame.
        for (var seconds = 0.0; Shown != text; seconds += Clock.FrameLength)
        {
            Assert.True(seconds < 60, $"a minute has passed, and the help text still isn't \"{text}\"");
            client.Advance(Clock.FrameLength);
            Help.update();
        }
    }
}
