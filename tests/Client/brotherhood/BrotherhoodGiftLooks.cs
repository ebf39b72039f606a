/*
 * Shows the gift screen with full, untouched and empty stocks, and the brotherhood's chat with
 * different numbers of messages. Stocks and messages are prepared before the screen opens; Choose
 * and OpenChat then work the open screen. Emptying the resources is the exception and happens
 * afterwards.
 */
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
    new("donationUI", "during a mission", game => game.d.db["councils"]["current"]["policies"]["policy4"].Set(("status", 1), ("funcEnd", game.d.serverTime + 50_000_000)), Choose),
    new("donationUI", "just opened"),
    new("donationUI", "nothing to give", game =>
    {
        foreach (var thing in game.d.db["scrolls"].list.Concat(game.d.db["compoundScrolls"].list)) thing.SetField("lv1Count", 0);
        foreach (var thing in game.d.db["items"].list) thing.SetField("count", 0);
    }, game =>
    {
        // If the stores were emptied before the screen opens, they would fill again.
        foreach (var name in Names.Resources) game.d.db["playerInfo"][name].SetField("curPoints", 0);
        // The zeros are set on an open screen, so it is redrawn by a direct call to updateUI after
        // one frame, and the picture shows the emptied stock.
        game.Stage.Advance(Clock.FrameLength);
        game.On<CtlDonationUI>("donationUI").updateUI();
    }),
    new("broChatUI", "empty", game => game.Talk("Brotherhood", 0), OpenChat),
    new("broChatUI", "few", game => game.Talk("Brotherhood", 3), OpenChat),
    new("broChatUI", "full", game => game.Talk("Brotherhood", 50), OpenChat),
    new("broChatUI", "not connected", game =>
    {
        game.Talk("Brotherhood", 12);
        game.a.isConnected = false;
    }, OpenChat),
])
{
    private static void OpenChat(DataEngine game) => game.Press("broInfoUI/chatTab");

    private static void Choose(DataEngine game)
    {
        // Moves the resource rows alone to half of their stock. The rows for items are in a
        // separate list and stay at zero.
        foreach (var row in game.On<CtlDonationUI>("donationUI").resourceElementList) row.sliderItem.Value = 0.5f;
    }
}
