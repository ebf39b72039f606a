/*
 * Presses the button that sends an invitation code, with a remote database that only records what
 * would be sent.
 */
using Quorvel.Client;
using Quorvel.Engine;

namespace Quorvel.Tests;

[Collection(ClientTrees.Name)]
public class AccountButtonTests
{
    private sealed class Link : RemoteDatabaseX
    {
        public string Sent = "";

        public override void setInvitation(BSONObject par) => Sent = par["invitationCode"].str;
    }

    /// <summary>
    /// Quotation marks become apostrophes and a backslash is dropped. So a lone backslash leaves an
    /// empty code, which is refused with a toast and isn't sent, just like an empty field.
    /// </summary>
    [Theory]
    [InlineData("", "")]
    [InlineData("\\", "")]
    [InlineData("a\"friend\"", "a'friend'")]
    public void An_invitation_code_is_cleaned_then_checked_then_sent(string typed, string sent)
    {
        using var client = new TestClient();
        var link = new Link { i = client.Game };
        client.Game.r = link;
        var button = new SceneObject(client.Stage, "button", client.Find("startUI")).Add(new BtnSetInvitation());
        button.accountUI = new SceneObject(client.Stage, "account", client.Find("startUI")).Add(new CtlAccountUI { invitationStr = typed });

        button.OnPointerDown(client.Stage.Pointer.Event);
        client.Advance(0.1);
        Assert.Equal((sent, sent == ""), (link.Sent, client.Shows("toaster")));
    }
}
