/*
 * Lists the states in which the chat window is to be looked at, and fills the chat with sample
 * lines for them. An entry's first action calls Talk, which replaces game.a with a new StillChat,
 * so whatever the entry changes in game.a has to come after that call. StillChat does nothing in
 * its update, so the chat stays as it was set up. Some entries have a second action that presses a
 * button in the window, such as a channel's tab.
 */
using Quorvel.Client;
using Quorvel.Engine;

namespace Quorvel.Tests;

public class ChatLooks() : Looks(
[
    new("chatUI", "empty", game => game.Talk("World", 0)),
    new("chatUI", "few", game => game.Talk("World", 2)),
    new("chatUI", "a friend has written", game =>
    {
        game.Talk("World", 12);
        game.u.ctlNoticeSystem.chatTabNoticeObj.Active = true;
    }),
    new("chatUI", "translated", game => game.Talk("World", 50)),
    new("chatUI", "as written", game => game.Talk("World", 50), game => game.Press("chatUI/tranSwitchButton")),
    new("chatUI", "lines cost gems", game =>
    {
        game.Talk("World", 50);
        game.d.db["playerInfo"].SetField("chatWorldSend", 20);
    }),
    new("chatUI", "too few gems", game =>
    {
        game.Talk("World", 50);
        // After 20 lines in the world's channel the next one costs 2 gems, so a single gem isn't
        // enough.
        game.d.db["playerInfo"].Set(("chatWorldSend", 20), ("gem", 1));
    }),
    new("chatUI", "nation", game => game.Talk("Nation", 50), game => game.Press("chatUI/nationTab")),
    new("chatUI", "brotherhood", game => game.Talk("Brotherhood", 50), game => game.Press("chatUI/brotherhoodTab")),
    new("chatUI", "connecting", game =>
    {
        game.Talk("World", 0);
        game.a.isConnected = false;
    }),
    new("chatUI", "not connected", game =>
    {
        game.Talk("World", 12);
        game.a.isConnected = false;
        // The line stays unsent, because the chat isn't connected and StillChat's update does no
        // work.
        game.a.addLine(Row.Of(("Channel", "World"), ("Content", "Hello from the train!")), isFree: true);
    }),
]);

/// <summary>A chat in which nothing happens except what a test wants.</summary>
public static class SampleChat
{
    private static readonly string[] typed =
    [
        "Has anybody fought the Guard already?", "Twice. Their cavalry is weak, so bring spearmen, and wait until the shield is gone: then their camps are full of money!", "Merci beaucoup !",
        "متى تبدأ الحرب القادمة؟", "Does a second camp pay off before palace 4?", "<b>Yes</b>, at once.",
    ];

    private static readonly string[] nations = ["FR", "JP", "DE", "US", "SA", "RU", "CN"];

    /// <summary>
    /// Fills a channel with lines. If the player's brotherhood has more than six members, the lines are by the first seven of them. Most lines are
    /// remarks that computer players make, in several languages.
    /// </summary>
    public static void Talk(this DataEngine game, string channel, int lines)
    {
        game.a = new StillChat { i = game, isConnected = true };
        game.a.init();
        var texts = new BSONObject(FileIO.readFromSources("Lngs/lng"));
        var known = texts.keys.Where(key => key.StartsWith("TalkRemark", StringComparison.Ordinal)).ToList();
        var said = channel switch { "World" => game.a.worldMsgReceived, "Nation" => game.a.nationMsgReceived, _ => game.a.broMsgReceived };
        var members = game.d.db["brotherhood"]["members"]?.list.ToList() ?? [];
        for (var at = 0; at < lines; at++)
        {
            // Steps of 3 visit the seven members in the order 0, 3, 6, 2, 5, 1, 4 and the five
            // languages in the order 0, 3, 1, 4, 2, so neighbouring lines differ in both.
            var (member, language) = (members.Count > 6 ? members[at * 3 % 7] : XSONObject.obj.With(("memberName", "Somebody"), ("memberID", "e1")), at * 3 % 5);
            var text = at % 3 == 1 ? typed[at / 3 % typed.Length] : texts[known[at % known.Count]][((string[])["FR", "JP", "DE", "EN", "AR"])[language]].str;
            said.Add(Row.Of(("Type", "Msg"), ("Channel", channel), ("Content", text), ("SenderVIPLv", at % 5 + 1), ("SenderNation", channel == "Nation" ? game.getPlayerNation() : nations[language]),
                ("SenderName", member.Text("memberName")), ("SenderID", member.Text("memberID")), ("TS", game.d.serverTime - (lines - at) * 190_000L)));
        }
    }

    private sealed class StillChat : ActiveX
    {
        public override void update() { }
    }
}
