/*
 * Types feedback into the guide of a client that plays against a test server, then checks the
 * message shown, the text stored on the server and that the input field is empty again. The
 * constructor leaves the feedback page open for the test.
 */
using Quorvel.Client;
using Quorvel.Engine;

namespace Quorvel.Tests;

[Collection(ClientTrees.Name)]
public sealed class FeedbackTests : IDisposable
{
    private readonly TestServer server = new();
    private readonly TestClient client;

    public FeedbackTests()
    {
        client = new TestClient(server: server);
        client.PlayAsGuest();
        client.Click("mainUI/btnGuide/(Button)");
        client.Click("guideUI/feedbackTab");
        client.Click("guideUI/feedback");
    }

    private string Toast => client.Shows("toaster") ? client.Text("toaster/toasterText") : null;

    /// <summary>
    /// ToList makes the query run inside Do. Otherwise it would only run later, when the caller
    /// reads the result.
    /// </summary>
    private IEnumerable<string> Received => server.World.Do(() => server.World.Store.Ids("feedback").Select(id => server.World.Store.Find("feedback", id)["content"].str).ToList());

    public void Dispose()
    {
        client.Dispose();
        server.Dispose();
    }

    /// <summary>
    /// What is typed, what the server stores (null for nothing) and the key of the message. Double
    /// quotes become single ones, a line break becomes a space, and the 2001st character is cut
    /// off.
    /// </summary>
    public static TheoryData<string, string, string> Texts => new()
    {
        { "More \"walls\"!\nPlease.", "More 'walls'! Please.", "FeedbackThanks" },
        { " \n", null, "FeedbackEmpty" },
        // Emoji are removed, so nothing is left of this text.
        { "\U0001F600", null, "FeedbackEmpty" },
        { new string('a', 2000), new string('a', 2000), "FeedbackThanks" },
        { new string('a', 2001), new string('a', 2000), "TextMax500" },
    };

    [Theory]
    [MemberData(nameof(Texts))]
    public void Feedback_reaches_the_people_who_run_the_server_unless_it_is_empty(string written, string received, string told)
    {
        foreach (var (number, line) in written.Split('\n').Index())
        {
            if (number > 0) client.Press(Key.Enter);
            client.Type(line);
        }
        client.Click("guideUI/sendButton");
        client.Until(() => Toast == client.Game.lng.getText(told), 10);
        // The order leaves this list once it is done, so the server can be asked only then.
        client.Until(() => client.Game.d.db["playerInfo"]["orders"].Count == 0, 10);
        Assert.Equal(received is null ? [] : [received], Received);
        Assert.Equal("", client.Text("guideUI/feedback"));
    }
}
