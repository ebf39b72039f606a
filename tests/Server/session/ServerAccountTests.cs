/*
 * Follows accounts from registration to log in by sending the game's requests to a test server and
 * checking the replies, often with a later log in to see what was really kept. Most steps go
 * through Device, whose Name and Password are what the next log in uses, so tests change them to
 * play a player who types something else. World.Do and Change are for preparing or reading the
 * server's own data. Several tests send a request twice, because a reply can get lost and a
 * repetition must not do harm.
 */
using Quorvel.Client;
using Quorvel.Server;

namespace Quorvel.Tests;

public sealed class ServerAccountTests : IDisposable
{
    private readonly TestServer server = new();

    [Fact]
    public void A_guest_gets_a_complete_database_and_finds_his_keys_after_the_server_restarts()
    {
        var device = new Device(server.Port);
        var player = device.Register();
        // Both lists are sorted, so only a missing or an additional section fails, not a different
        // order.
        Assert.Equal(DatabasePart.All.Select(part => part.Name).Order(), player.keys.Order());
        Assert.All(player.list, section => Assert.False(section.IsNull));
        Assert.Equal(("FR", 4885), (player["playerInfo"]["nation"].str, player["playerInfo"]["location"]["latitude"].n));

        server.Restart();
        // The request carries no keys, so the reply has to come from what the server kept across
        // the restart.
        var keys = device.Ask("ServiceGetKey");
        Assert.Equal(("ABCDEFGHIJKLMNOP", 77), (keys["permKey"].str, keys["memKey"].n));
    }

    [Fact]
    public void A_guest_can_choose_a_name_only_once()
    {
        var (device, other) = (server.Guest(), server.Guest());
        var city = CityPlace.All.Keys.First();
        // The city holds its own copy of the owner's nation, and no name yet. Choosing a name must
        // update this copy too, which is checked below.
        server.World.Do(() => server.World.Store.Keep("city", city, new BSONObject($"{{\"lv\":1,\"ownerList3\":[\"{device.Uuid}\"],\"ownerInfo3\":{{\"nation\":\"FR\"}}}}")));
        Assert.Equal("usernameTaken", Bind(device, other.Name)["failReason"].str);
        // The empty password is refused without reserving the name, since the same guest gets
        // "Anna" in the next step.
        Assert.Equal("verificationFailed", Bind(device, "Anna", "")["failReason"].str);
        // The second round repeats a request that has already succeeded. It must succeed again
        // instead of failing with alreadyBind, which is only for a different name.
        for (var i = 0; i < 2; i++) Assert.Equal("DE", Bind(device, "Anna ")["nation"].str);
        Assert.Equal("usernameTaken", Bind(other, " Anna")["failReason"].str);
        Assert.Equal("alreadyBind", Bind(device, "Berta")["failReason"].str);
        var holder = server.World.Do(() => server.World.Store.Find("city", city)["ownerInfo3"]);
        Assert.Equal(("Anna", "DE"), (holder["username"].str, holder["nation"].str));

        (device.Name, device.Password) = (" anna", "new");
        var info = device.LogIn()["playerInfo"];
        // The log in with " anna" works because outer spaces and case don't count, but the name
        // comes back as it was first chosen, without the space.
        Assert.Equal(("Anna", false, 1340), (info["username"].str, info["isAuto"].b, info["location"]["longitude"].n));

        // The request's text has no password, because the device supplies its own. Bind therefore
        // swaps it for one request and then restores the old one, so that each call starts from
        // the same state.
        static BSONObject Bind(Device device, string name, string password = "new")
        {
            var old = device.Password;
            device.Password = password;
            var reply = device.Ask("ServiceBindAccount", $"\"username\":\"{name}\",\"nation\":\"DE\",\"invitationCode\":\"\",\"longitude\":1340,\"latitude\":5252");
            device.Password = old;
            return reply;
        }
    }

    /// <summary>The reply was lost, and then the game ended, so he logs in with his new name.</summary>
    [Fact]
    public void A_guest_who_chooses_another_nation_gets_no_prize_for_its_earlier_victory_even_if_he_logs_in_again()
    {
        var device = server.Guest();
        // Germany's mission is already won before the guest joins that nation.
        server.Change("council", "", static council => council["current"]["policies"]["nationMission"].Set(("1", "DE"), ("DEToken", "won")));
        // The reply is ignored, as if it had been lost; only the log in below can tell the game
        // about the token.
        device.Ask("ServiceBindAccount", "\"username\":\"Anna\",\"nation\":\"DE\"");
        device.Name = "Anna";
        Assert.Equal("won", device.LogIn()["playerInfo"]["activeNationToken"].str);
    }

    [Fact]
    public void Whoever_registers_again_because_the_reply_was_lost_gets_the_same_account()
    {
        var device = new Device(server.Port) { Password = "secret" };
        device.ShakeHands();
        // In a raw string the backslashes reach the server, where JSON reads the name as Carl
        // "the\Bold. The server turns the double quote into an apostrophe and drops the backslash.
        const string Form = """
            "username":"Carl \"the\\Bold","nation":"FR","invitationCode":"","longitude":1,"latitude":2,"permKey":"ABCDEFGHIJKLMNOP","memKey":7
            """;
        var ids = Enumerable.Range(0, 2).Select(_ => device.Ask("ServiceRegister", Form)["player"]["playerInfo"]).ToArray();
        Assert.Equal(ids[0]["uuid"].str, ids[1]["uuid"].str);
        Assert.Equal("Carl 'theBold", ids[0]["username"].str);

        // Name, password and keys are the same as before, but another device asks, so this isn't a
        // repetition.
        var other = new Device(server.Port) { Password = "secret" };
        other.ShakeHands();
        Assert.Equal("usernameTaken", other.Ask("ServiceRegister", Form)["failReason"].str);
    }

    /// <summary>The game asked again, and the server got the first request only after the second. The game knows only the password in the second one's reply.</summary>
    [Fact]
    public void A_guest_whose_registration_comes_twice_keeps_his_password()
    {
        var device = new Device(server.Port);
        device.ShakeHands();
        // The request is built once and exchanged twice, so the server gets the same bytes with
        // the same number both times.
        var request = device.Request("ServiceAutoRegister", "\"permKey\":\"ABCDEFGHIJKLMNOP\",\"memKey\":7,\"clientLng\":\"FR\"", number: 1);
        var passwords = Enumerable.Range(0, 2).Select(_ => Frame.Open(Frame.Split(device.Exchange(request)).Secret, device.Key)["player"]["playerInfo"]["password"].str).ToArray();
        Assert.Equal(passwords[0], passwords[1]);
    }

    /// <summary>
    /// The cases are markup in either case, a character that reverses the direction of text, a
    /// control character, blank names, invisible characters where Latin letters don't need them,
    /// and a single character that is very wide.
    /// </summary>
    [Theory]
    [InlineData("<color=#FFFFFF00>X")]
    [InlineData("X</COLOR>")]
    [InlineData("\u202Eanna")]
    [InlineData("a\rb")]
    [InlineData(" ")]
    [InlineData("Anna\u200B")]
    [InlineData("An\u00ADna")]
    [InlineData("An\u200Dna")]
    [InlineData("\u2060Anna")]
    [InlineData("Anna\uFE0F")]
    [InlineData("\u3164\u3164\u3164")]
    [InlineData("\uFDFD")]
    public void Names_that_would_change_the_text_around_them_or_look_like_other_names_are_refused(string name)
    {
        var device = server.Guest();
        Assert.Equal("verificationFailed", device.Ask("ServiceBrotherhoodRegister", $"\"brotherhoodName\":\"{name}\"")["failReason"].str);
        // The same guest can be used again, because a refusal leaves him without a name. Players'
        // names have to pass the same cases as those of brotherhoods.
        Assert.Equal("verificationFailed", device.Ask("ServiceBindAccount", $"\"username\":\"{name}\",\"nation\":\"DE\"")["failReason"].str);
    }

    /// <summary>Older clients send a name as it was typed. Its owner can go on typing it like that.</summary>
    [Theory]
    [InlineData("An\u034Fna", "Anna")]
    [InlineData("Old\u00A0Tom", "Old Tom")]
    [InlineData("Hu\u00EA\u0301 hoa", "Hu\u1EBF hoa")]
    [InlineData("محمد\u200Cرضا", "محمدرضا")]
    [InlineData("ﻻمار", "لامار")]
    [InlineData("\uFEAA\uFEE4\uFEA4\uFEE3", "دمحم")]
    public void A_name_that_looks_like_another_one_is_the_same(string typed, string name)
    {
        var (device, other) = (server.Guest(), server.Guest());
        // The reply contains the cleaned name. For example, an e with a circumflex and a separate
        // acute accent becomes one character, and a no-break space becomes a plain one. If the
        // name were refused, the null would fail the comparison instead of throwing.
        Assert.Equal(name, device.Ask("ServiceBindAccount", Form(typed))["username"]?.str);
        Assert.Equal("usernameTaken", other.Ask("ServiceBindAccount", Form(name))["failReason"].str);
        // The log in has to clean the typed name in the same way as the binding did, or its owner
        // would be locked out.
        device.Name = typed;
        Assert.Equal(name, device.LogIn()["playerInfo"]["username"].str);

        static string Form(string name) => $"\"username\":\"{name}\",\"nation\":\"DE\"";
    }

    /// <summary>In some scripts, invisible characters join letters or keep them apart.</summary>
    [Theory, InlineData("علی\u200Cرضا"), InlineData("می\u200Cخواهم"), InlineData("क्\u200Dष"), InlineData("❤\uFE0F Anna")]
    public void Names_may_contain_the_invisible_characters_that_their_script_needs(string name) =>
        Assert.Equal("success", server.Guest().Ask("ServiceBindAccount", $"\"username\":\"{name}\",\"nation\":\"DE\"")["request"].str);

    /// <summary>When an emoji is removed, its invisible parts have to go, too. The heart stays, because it is a single char.</summary>
    [Theory, InlineData("Anna🕊\uFE0F", "Anna"), InlineData("👩\u200D❤\uFE0F\u200D👨 Anna", "❤\uFE0F Anna")]
    public void A_name_with_emoji_is_accepted_without_the_emoji(string typed, string name) =>
        Assert.Equal(name, server.Guest().Ask("ServiceBindAccount", $"\"username\":\"{new UIEngine().censorInput(typed)}\",\"nation\":\"DE\"")["username"]?.str);

    [Fact]
    public void A_player_learns_how_many_others_have_accepted_his_invitation()
    {
        var (host, guest) = (server.Guest(), server.Guest());
        Assert.Equal("verificationFailed", guest.Ask("ServiceSetInvitation", "\"invitationCode\":\"nobody\"")["failReason"].str);
        // The second request repeats the accepted code and succeeds, but the host's count must
        // stay 1. The refused code before it doesn't count either.
        for (var i = 0; i < 2; i++) Assert.Equal("success", guest.Ask("ServiceSetInvitation", $"\"invitationCode\":\"{host.Name}\"")["request"].str);
        Assert.Equal(1, host.Beat("")["playerUpdate"]["invited"].n);
    }

    public void Dispose() => server.Dispose();
}
