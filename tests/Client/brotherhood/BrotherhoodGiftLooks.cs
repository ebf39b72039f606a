using Quorvel.Client;
using Quorvel.Engine;

namespace Quorvel.Tests;

public class BrotherhoodGiftLooks() : Looks(
[
    new("donationUI", "full", game =>
    {
        foreach (var thing in game.d.db["scrolls"].list.Concat(game.d.db["compoundScrolls"].list).Where(thing => thing.HasField("lv1Count"))) thing.SetField("lv1Count", 12);
        foreach (var thing in game.d.db["items"].list.Where(thing => thing.HasField("count"))) thing.SetField("count", 3);
        game.d.db["playerInfo"]["money"].Set(("curPoints", 128_450_000), ("maxPoints", 130_000_000));
    }, Choose),
    new("donationUI", "mission runs", game => game.d.db["councils"]["current"]["policies"]["policy4"].Set(("status", 1), ("funcEnd", game.d.serverTime + 50_000_000)), Choose),
    new("donationUI", "begins"),
    new("donationUI", "nothing to give", game =>
    {
        foreach (var thing in game.d.db["scrolls"].list.Concat(game.d.db["compoundScrolls"].list)) thing.SetField("lv1Count", 0);
        foreach (var thing in game.d.db["items"].list) thing.SetField("count", 0);
    }, game =>
    {
        // Income goes on.
        foreach (var name in new[] { "money", "material", "timeSand", "civilizationRes" }) game.d.db["playerInfo"][name].SetField("curPoints", 0);
        game.Stage.Advance(Clock.FrameLength);
        game.On<CtlDonationUI>("donationUI").updateUI();
    }),
    new("broChatUI", "empty", game => Talk(game, 0), OpenChat),
    new("broChatUI", "few", game => Talk(game, 3), OpenChat),
    new("broChatUI", "full", game => Talk(game, 50), OpenChat),
    new("broChatUI", "not connected", game =>
    {
        Talk(game, 12);
        game.a.isConnected = false;
    }, OpenChat),
])
{
    private static readonly string[] words =
    [
        "Has anybody fought the Guard already?", "Twice. Their cavalry is weak, so bring spearmen, and wait until the shield is gone: then their camps are full of money!", "Merci beaucoup !",
        "我的营地快满了，该打一仗了！", "متى تبدأ الحرب القادمة؟", "Does a second camp pay off before palace 4?", "<b>Yes</b>, at once.",
    ];

    /// <summary>Nothing happens there but what the look wants.</summary>
    private sealed class StillChat : ActiveX
    {
        public override void update() { }
    }

    private static void OpenChat(DataEngine game) => game.Press("broInfoUI/chatTab");

    private static void Choose(DataEngine game)
    {
        foreach (var row in game.On<CtlDonationUI>("donationUI").resourceElementList) row.sliderItem.Value = 0.5f;
    }

    private static void Talk(DataEngine game, int lines)
    {
        game.a = new StillChat { i = game, isConnected = true };
        game.a.init();
        var members = game.d.db["brotherhood"]["members"].list.ToList();
        for (var at = 0; at < lines; at++)
        {
            var member = members[at * 3 % 7];
            game.a.broMsgReceived.Add(Row.Of(("Type", "Msg"), ("Channel", "Brotherhood"), ("Content", words[at % words.Length]), ("SenderVIPLv", 1),
                ("SenderNation", ((string[])["FR", "JP", "DE", "US", "SA"])[at * 3 % 5]), ("SenderName", member.Text("memberName")), ("SenderID", member.Text("memberID")), ("TS", game.d.serverTime - (lines - at) * 190_000L)));
        }
    }
}
