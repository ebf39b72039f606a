/*
 * Checks the rules for offering and posting a share on a bare GameState, without server or
 * screens. Time moves only when a test changes serverTime, so limits can be checked to the
 * millisecond. Starting a share raises two flags, which stay up until shareCallback is called,
 * because the editor used here does nothing.
 */
using Quorvel.Client;

namespace Quorvel.Tests;

public sealed class ShareRuleTests
{
    /// <summary>
    /// Now equals both validUntil and nextShareNotice below, so the case "due" shows that both
    /// limits are inclusive. Pause is 23 hours: 23 × 3,600,000 ms.
    /// </summary>
    private const long Now = 2_000_000, Pause = 82_800_000;

    private readonly GameState game = new("""
        {"playerInfo":{"gem":0,"nextShareNotice":2000000,"fbImageCache":[],"notice":{"n31Finished":true}},
         "gameSettings":{"shareContent":{"validUntil":2000000,"gem":5,"EN":{"text":"a","imgUrl":"p","contentType":"Image"}}}}
        """) { preferLng = "EN", sm = new SocialManager { ssdk = new Editors() } };

    public ShareRuleTests() => game.d.serverTime = Now;

    private sealed class Editors : ShareService
    {
        public override void showEditor(SharePlatform type, ShareContent content) { }
    }

    private XSONObject player => game.d.db["playerInfo"];
    private XSONObject campaign => game.d.db["gameSettings"]["shareContent"];

    /// <summary>
    /// Each change breaks one condition of a state in which sharing is due. The name only tells the
    /// cases apart.
    /// </summary>
    public static TheoryData<string, Action<DataEngine>, bool> Conditions => new()
    {
        { "due", _ => { }, true },
        { "campaign over", game => game.d.db["gameSettings"]["shareContent"].SetField("validUntil", Now - 1), false },
        { "no campaign", game => game.d.db["gameSettings"].RemoveField("shareContent"), false },
        { "too early", game => game.d.db["playerInfo"].SetField("nextShareNotice", Now + 1), false },
        { "other language", game => game.preferLng = "DE", false },
        { "newcomer", game => game.d.db["playerInfo"]["notice"].Clear(), false },
        { "server closed", game => game.r.globalStatus = false, false },
        { "switched off", game => game.disableShare = true, false },
    };

    [Theory]
    [MemberData(nameof(Conditions))]
    public void Sharing_is_offered_only_while_all_conditions_are_met(string name, Action<DataEngine> change, bool offered)
    {
        change(game);
        // The tuple is evaluated from left to right, so the event that nextShareAvailable logs is
        // already there when the events are counted.
        Assert.Equal((name, offered, offered ? 1 : 0), (name, game.nextShareAvailable(), game.Events.Count(told => told.Category == "ShareNotified")));
    }

    [Fact]
    public void A_player_who_accepts_or_declines_the_offer_to_share_isnt_asked_again_for_23_hours()
    {
        // The campaign would otherwise be over after the first pause.
        campaign.SetField("validUntil", long.MaxValue);
        // The order matters: declining comes first, since only the started share leaves the flags
        // set that are checked after the loop.
        foreach (var deed in new Action[] { game.declineToShare, game.startFBMsgShare })
        {
            deed();
            game.d.serverTime += Pause - 1;
            Assert.False(game.nextShareAvailable());
            game.d.serverTime++;
            Assert.True(game.nextShareAvailable());
        }
        Assert.Equal((true, true), (game.sharing, game.disablePositionDetect));
        game.shareCallback();
        Assert.Equal((false, false), (game.sharing, game.disablePositionDetect));
    }

    [Fact]
    public void Each_picture_is_posted_only_once_on_Facebook()
    {
        var post = campaign["EN"];
        game.startFBMsgShare();
        Assert.Equal(0, player["fbImageCache"].Count);
        // Posts eleven pictures, p0 to p10. The cache holds ten, so p0 drops out, p1 moves to
        // place 0 and p10 stands at place 9.
        for (var number = 0; number <= 10; number++)
        {
            post.SetField("imgUrl", "p" + number);
            game.startFBShare();
        }
        Assert.Equal(["p1", "p10"], new[] { 0, 9 }.Select(at => player["fbImageCache"][at].str));
        Assert.Equal((10, ShareKind.Image), (player["fbImageCache"].Count, game.sm.content.kind));
        // p10 is already in the cache, so this post goes out as text without a picture and the
        // cache doesn't grow.
        game.startFBShare();
        Assert.Equal((10, ShareKind.Text, null), (player["fbImageCache"].Count, game.sm.content.kind, game.sm.content.imageUrl));
    }
}
