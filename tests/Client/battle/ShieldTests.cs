/*
 * Buys shields in a bare game state with a fixed clock, where Raise places the order and Answer
 * plays the server's reply. The price is taken and the waiting time set as soon as the order is
 * placed. A success then replaces these times with the server's, and a final refusal returns the
 * sand. ShieldTerms tells whether a shield of a given length can be bought at the moment.
 */
using Quorvel.Client;

namespace Quorvel.Tests;

public sealed class ShieldTests
{
    private const long Now = 1_800_000_000_000;

    /// <summary>
    /// 7,200 grains pay for exactly two hours. Three hours would cost 10,800, so that order must
    /// change nothing.
    /// </summary>
    private readonly GameState game = new("""
        {"playerInfo":{"timeSand":{"curPoints":7200,"maxPoints":9000},"dailyTask":{}},"battles":{"protectUntil":0,"protected":false,"shieldNextAvaiable":0},
         "gameSettings":{"constControl":{"SHIELD_CD":596}}}
        """);

    public ShieldTests() => (game.d.serverTime, game.sync) = (Now, new ToldChanges());

    private int Orders => game.d.db["playerInfo"]["orders"].Count;

    private void Raise(int hours) => game.addShieldTime(XSONObject.Encode((long)hours));

    private void Answer(string fields) => game.Answer("protectStart", fields);

    [Fact]
    public void A_shield_costs_a_grain_of_sand_per_second_and_the_next_shield_has_to_wait()
    {
        Raise(3);
        Assert.Equal((7200, 0), (game["playerInfo.timeSand.curPoints"], Orders));
        Assert.Equal((true, false), (new ShieldTerms(game, 2).met, new ShieldTerms(game, 3).met));
        Raise(2);
        Assert.Equal((0, Now + 596 * 3_600_000L, 1), (game["playerInfo.timeSand.curPoints"], game["battles.shieldNextAvaiable"], Orders));
        Assert.Contains(("Shield", "Activate", 2), game.Events);

        // The server's waiting time, 9 ms, replaces the 596 hours that the client had assumed.
        Answer($"\"request\":\"success\",\"protectUntil\":{Now + 7_200_000},\"protected\":true,\"shieldNextAvaiable\":{Now + 9}");
        Assert.Equal((7_200_000, 9, 1), (game.getShieldCountdown(), game.getShieldAvaiableCountdown(), game["playerInfo.dailyTask.task15.current"]));
        // The wait ended long before this moment, and the countdown must stop at 0 instead of
        // turning negative.
        game.d.serverTime += 7_200_000;
        Assert.Equal((0, 0), (game.getShieldCountdown(), game.getShieldAvaiableCountdown()));
    }

    [Fact]
    public void A_refused_shield_is_refunded_only_once()
    {
        Raise(2);
        // Here, a heartbeat overwrites this field with the server's value, which is still 0 because the server hasn't granted the shield yet.
        game.d.db["battles"].SetField("shieldNextAvaiable", 0);
        // An unavailable service is no final refusal: the sand stays spent and the order stays in
        // the queue.
        Answer("\"request\":\"failed\",\"failReason\":\"serviceUnavailable\"");
        Assert.Equal((0, 1), (game["playerInfo.timeSand.curPoints"], Orders));
        string key = null;
        // The key from the first round is passed to the second, so the same answer arrives twice
        // and must refund only once.
        for (var times = 0; times < 2; times++) key = game.Answer("protectStart", "\"request\":\"failed\",\"failReason\":\"verificationFailed\"", again: key);
        // The player is told that the shield was refused, and can try again at once.
        Assert.Equal((7200, true), (game["playerInfo.timeSand.curPoints"], new ShieldTerms(game, 2).met));
        Assert.Equal(["red ShieldRefused"], game.UI.Toasts);
    }

    [Fact]
    public void No_second_shield_is_sold_before_the_server_has_answered()
    {
        Raise(1);
        // With the wait cleared and 3,600 grains left, an hour would be affordable. Only the
        // unanswered order still forbids it.
        game.d.db["battles"].SetField("shieldNextAvaiable", 0);
        Assert.False(new ShieldTerms(game, 1).met);
        Answer("\"request\":\"success\",\"protectUntil\":0,\"protected\":false,\"shieldNextAvaiable\":0");
        Assert.True(new ShieldTerms(game, 1).met);
    }
}
