/*
 * Plays invitations through a real test server: a guest names a host with ServiceSetInvitation,
 * and the letters that follow are read from the replies to later heartbeats. Follow boils a reply
 * down to one word, and Mail sends a heartbeat and keeps the letters of one type. xUnit creates a
 * new instance for each test, so each starts with its own server and its own count of beats.
 */
using Quorvel.Client;

namespace Quorvel.Tests;

public sealed class InvitationTests : IDisposable
{
    private readonly TestServer server = new();
    private int beats;

    public void Dispose() => server.Dispose();

    [Fact]
    public void Invited_players_are_rewarded_at_once_but_the_inviter_only_for_the_first_ten_whose_cities_have_grown()
    {
        var host = server.Guest();
        for (var number = 1; number <= 12; number++)
        {
            var guest = server.Guest();
            for (var again = 0; again < 2; again++) Assert.Equal("success", Follow(guest, host.Name));
            var welcome = Assert.Single(Mail(guest, "InvitePlayer"));
            Assert.Equal((20, host.Name), (welcome["rewards"]["gem"].n, welcome["friend"].str));
            // No letter is confirmed here, so each heartbeat brings the earlier ones again and the
            // count adds up. Guest 4 hasn't grown yet, so the host has 3 letters; for guest 12,
            // Math.Min(10, 11) gives 10.
            Assert.Equal(Math.Min(10, number - 1), Mail(host, "AcceptInvitation").Length);
            server.World.Do(() => server.World.Players.Find(guest.Uuid)["buildings"].SetField("palaceLv", 3));
            for (var again = 0; again < 2; again++) Beat(guest);
            var thanks = Mail(host, "AcceptInvitation");
            // For guest 11, the last letter is still the tenth guest's, so the count stays 10 and
            // the comparison of names is false.
            Assert.Equal((Math.Min(10, number), number <= 10), (thanks.Length, thanks[^1]["friend"].str == guest.Name));
        }
    }

    [Fact]
    public void An_invitation_code_must_be_another_persons_name_and_cant_be_changed_later()
    {
        var (guest, friend, other) = (server.Guest(), server.Guest(), server.Guest());
        var computer = server.World.Do(() => server.World.Players.Find(server.World.Players.Computers()[0]).Name);
        // A refused code doesn't use up the guest's only choice, or the friend's name would be
        // refused afterwards.
        foreach (var code in new[] { "", "nobody", guest.Name, computer }) Assert.Equal("verificationFailed", Follow(guest, code));
        Assert.Equal("success", Follow(guest, friend.Name));
        Assert.Equal("verificationFailed", Follow(guest, other.Name));
    }

    [Fact]
    public void A_wrong_invitation_code_doesnt_prevent_a_registration()
    {
        var device = new Device(server.Port) { Password = "secret" };
        device.ShakeHands();
        var player = device.Ask("ServiceRegister", """
            "username":"Anna","nation":"FR","invitationCode":"nobody","longitude":1,"latitude":2,"permKey":"ABCDEFGHIJKLMNOP","memKey":7
            """)["player"];
        Assert.Equal(("Anna", ""), (player["playerInfo"]["username"].str, player["interact"]["invitationCode"].str));
    }

    private static string Follow(Device guest, string code) =>
        guest.Ask("ServiceSetInvitation", $"\"invitationCode\":\"{code}\"") is var reply && reply["failReason"] is { } reason ? reason.str : reply["request"].str;

    /// <summary>Each heartbeat has to be different: the server would answer a repeated one with the old reply.</summary>
    private BSONObject Beat(Device device) => device.Beat($"\"platform\":\"{++beats}\"")["playerUpdate"];

    /// <summary>
    /// A reply without messages gives an empty array, and messages without a msgType are skipped.
    /// </summary>
    private BSONObject[] Mail(Device device, string type) =>
        Beat(device)["messages"] is { } messages ? [.. messages.list.Where(message => message["msgType"]?.str == type)] : [];
}
