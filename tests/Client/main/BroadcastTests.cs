/*
 * Checks when the BroadcastManager shows banners (bcToaster) and chat messages (chatToaster), and
 * which of them it drops. The tests queue banners with toast and chat messages with pushPreview,
 * and nothing is shown until update runs. Frame therefore advances the client by one frame and
 * then calls update, in that order. SecondsUntil repeats Frame and measures how long something
 * takes in game time, so the results don't depend on the speed of the computer.
 */
using Quorvel.Client;
using Quorvel.Engine;

namespace Quorvel.Tests;

public sealed class BroadcastTests : IDisposable
{
    private readonly TestClient client = new();
    private readonly BroadcastManager news = new();

    public BroadcastTests()
    {
        news.init(client.Game.Object);
        client.UI.mainUI.Active = true;
    }

    public void Dispose() => client.Dispose();

    [Fact]
    public void Banners_come_before_chat_messages_and_a_repeated_banner_is_skipped()
    {
        // The chat message is queued first, so a simple queue would show it first. Banners must
        // overtake it.
        news.pushPreview(new BSONObject("{\"SenderNation\":\"none\",\"SenderName\":\"anna\",\"Content\":\"hi\"}"));
        news.toast("first", "a", 2);
        // Has another text but the same second argument as the banner before it. That argument
        // decides what counts as a repetition.
        news.toast("again", "a", 2);
        news.toast("second", "b", 1);
        Frame();
        Assert.Equal(("first", true, false), (client.Text("bcToaster"), client.Shows("bcToaster"), client.Shows("chatToaster")));

        var first = SecondsUntil(() => client.Text("bcToaster") == "second");
        var second = SecondsUntil(() => !client.Shows("bcToaster"));
        // The third argument of toast is how often the banner runs. Two runs take 42 to 48 seconds
        // and one takes 21 to 26. The skipped banner would have added two more runs before the
        // text changed.
        Assert.InRange(first, 42, 48);
        Assert.InRange(second, 21, 26);
        // The chat message has waited behind both banners and appears once they are gone.
        Assert.Equal(("anna", true), (client.Text("chatToaster/chatToasterPlayer"), client.Shows("chatToaster")));
    }

    /// <summary>A banner must cover neither a window's title nor a building's buttons nor the battle map.</summary>
    [Fact]
    public void Until_the_city_is_in_full_view_banners_wait_but_chat_messages_are_lost()
    {
        client.UI.canShowButtons = false;
        news.pushPreview(new BSONObject("{\"SenderNation\":\"none\",\"SenderName\":\"anna\",\"Content\":\"hi\"}"));
        for (var frame = 0; frame < 100; frame++) Frame();
        Assert.False(client.Shows("chatToaster"));
        news.toast("first", "a", 1);
        for (var frame = 0; frame < 1000; frame++) Frame();
        Assert.False(client.Shows("bcToaster"));
        client.UI.canShowButtons = true;
        // A single frame is enough: the banner has been waiting all the time and needs no new
        // call.
        Frame();
        Assert.Equal(("first", true, false), (client.Text("bcToaster"), client.Shows("bcToaster"), client.Shows("chatToaster")));
    }

    [Fact]
    public void Chat_messages_are_shown_for_two_and_a_half_seconds_each()
    {
        foreach (var text in new[] { "one", "two", "three" }) news.pushPreview(new BSONObject("{\"SenderNation\":\"none\",\"SenderName\":\"anna\",\"Content\":\"" + text + "\"}"));
        Frame();
        Assert.Equal("one", client.Text("chatToaster/chatToasterContent"));
        // From the start of the first message to the start of the third, two messages pass: 2 ×
        // 2.5 = 5 seconds. The last one then stays for its own 2.5.
        Assert.InRange(SecondsUntil(() => client.Text("chatToaster/chatToasterContent") == "three"), 4.8, 5.2);
        Assert.InRange(SecondsUntil(() => !client.Shows("chatToaster")), 2.3, 2.7);
    }

    [Fact]
    public void A_chat_message_that_was_covered_by_a_banner_doesnt_come_back()
    {
        foreach (var text in new[] { "one", "two" }) news.pushPreview(new BSONObject("{\"SenderNation\":\"none\",\"SenderName\":\"anna\",\"Content\":\"" + text + "\"}"));
        Frame();
        news.toast("first", "a", 1);
        Frame();
        SecondsUntil(() => !client.Shows("bcToaster"));
        // The wait starts when the banner has gone. The first message uses up the rest of its 2.5
        // seconds unseen, and only then does the second appear. If the first came back, the wait
        // would be close to zero.
        Assert.InRange(SecondsUntil(() => client.Shows("chatToaster")), 2.2, 2.6);
        Assert.Equal("two", client.Text("chatToaster/chatToasterContent"));
    }

    [Fact]
    public void In_a_busy_chat_the_player_sees_what_is_being_said_now()
    {
        for (var said = 1; said <= 300; said++)
        {
            news.pushPreview(new BSONObject("{\"SenderNation\":\"none\",\"SenderName\":\"anna\",\"Content\":\"" + said + "\"}"));
            // Messages arrive every three frames, far faster than one in 2.5 seconds. The one on
            // screen may be at most 30 behind the newest, so older ones have to be skipped.
            for (var frame = 0; frame < 3; frame++) Frame();
            Assert.InRange(said - int.Parse(client.Text("chatToaster/chatToasterContent")), 0, 30);
        }
        // When the chat falls silent, only a few messages may still be waiting: at 2.5 seconds
        // each, 7 to 13 seconds are about three to five of them.
        Assert.InRange(SecondsUntil(() => !client.Shows("chatToaster")), 7, 13);
    }

    private void Frame()
    {
        client.Advance(Clock.FrameLength);
        news.update();
    }

    private double SecondsUntil(Func<bool> condition)
    {
        // The condition is checked before each frame, so the result is 0 if it is already true.
        // After 100 seconds the loop gives up, and the returned value then lies outside every
        // range that the tests accept.
        var seconds = 0.0;
        for (; !condition() && seconds < 100; seconds += Clock.FrameLength) Frame();
        return seconds;
    }
}
