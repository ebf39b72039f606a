using Quorvel.Client;
using Quorvel.Engine;

namespace Quorvel.Tests;

/// <summary>The rules of the gift screen and the brotherhood's chat that the game applies itself, without asking the server.</summary>
[Collection(ClientTrees.Name)]
public sealed class BrotherhoodGiftTests : IDisposable
{
    private readonly TestClient client = TestClient.InCity();

    public BrotherhoodGiftTests()
    {
        // Heartbeats are off: the server doesn't know the player's brotherhood, so its reply would remove him from it.
        game.heartbeatInterval = float.MaxValue;
        client.LoadCity();
    }

    private UIEngine ui => client.UI;
    private DataEngine game => client.Game;
    private XSONObject player => game.d.db["playerInfo"];

    public void Dispose() => client.Dispose();

    [Fact]
    public void A_gift_is_a_share_of_the_stock_and_never_more_than_all_of_it()
    {
        game.d.db["items"]["item1"].SetField("count", 5);
        game.d.db["items"]["item2"].SetField("count", 7);
        // In single precision, a stock such as this one is rounded up, so a share of it could be more than there is.
        player["material"].Set(("curPoints", 33_554_435), ("maxPoints", 33_554_435));
        player["civilizationRes"].SetField("curPoints", 0);
        ui.setPopupUI(ui.donationUI, "");
        client.Advance(0.3);
        var screen = ui.donationUI.Get<CtlDonationUI>();
        Assert.True(client.Shows("donationUI/donateReason"));
        screen.doDonation();
        Assert.Equal(0, player.Int("broDonation"));

        Row("item1").Value = Row("item2").Value = 0.5f;
        Row("material").Value = 1;
        Assert.False(Row("civilizationRes").Interactable);
        client.Advance(0.3);
        Assert.Equal((2, 4, 33_554_435), (screen.donationInfo.Int("item", "item1"), screen.donationInfo.Int("item", "item2"), screen.donationInfo.Int("resource", "material")));
        Assert.Equal(0, Garbage.Of(screen.updateUI));

        // Here, raiders take material while the screen is open. The gift must be what the screen shows after that.
        player["material"].SetField("curPoints", 1_000_000);
        client.Advance(0.3);
        var (coins, shown) = (player.Long("broCoin"), screen.giftCoins.Value);
        Assert.Equal(ui.getNumberText(new GiftWorth(game, screen.donationInfo).Coins), shown);
        client.Click("donationUI/donateButton");
        Assert.Equal((shown, 0, 3, 3), (ui.getNumberText(player.Long("broCoin") - coins), player.Long("material", "curPoints") / 10_000, game.d.db.Int("items", "item1", "count"), game.d.db.Int("items", "item2", "count")));
        Assert.True(client.Shows("broHallUI"));

        // The next gift begins at zero again.
        ui.setPopupUI(ui.donationUI, "");
        client.Advance(0.3);
        Assert.Equal(0, Row("item1").Value);

        Slider Row(string id) => screen.resourceElementList.Concat(screen.itemElementList).First(row => row.Object.Active && (row.donationSubType == id || row.donationIndex == id)).sliderItem;
    }

    /// <summary>Without time sand, the player could no longer train soldiers.</summary>
    [Fact]
    public void A_player_who_would_give_all_his_time_sand_is_asked_first()
    {
        player["timeSand"].Set(("curPoints", 10_000), ("maxPoints", 20_000));
        ui.setPopupUI(ui.donationUI, "");
        client.Advance(0.3);
        var sand = ui.donationUI.Get<CtlDonationUI>().resourceElementList.First(static row => row.donationSubType == "timeSand").sliderItem;
        sand.Value = 1;
        client.Advance(0.3);
        client.Click("donationUI/donateButton");
        client.Advance(0.3);
        Assert.Equal((10_000, true), (player.Int("timeSand", "curPoints") / 1000 * 1000, ui.ctlConfirmUI.Object.Active));
        ui.ctlConfirmUI.confirm();
        Assert.InRange(player.Int("timeSand", "curPoints"), 0, 100);
    }

    [Fact]
    public void The_chat_shows_the_newest_messages_and_limits_how_much_a_member_can_write()
    {
        game.a = new Silent { i = game, isConnected = true };
        game.a.init();
        ui.openBrotherhood();
        client.Advance(0.5);
        client.Click("broInfoUI/chatTab");
        client.Advance(0.2);
        var chat = ui.broChatUI.Get<CtlBroChatUI>();
        Assert.True(client.Shows("broChatUI/noMessages"));
        game.a.isConnected = false;
        client.Advance(0.1);
        Assert.Equal((false, true), (client.Shows("broChatUI/noMessages"), client.Shows("broChatUI/connecting")));
        game.a.isConnected = true;
        client.Advance(0.1);
        Assert.Equal((true, false), (client.Shows("broChatUI/noMessages"), client.Shows("broChatUI/connecting")));

        // Enter sends the message, and the player can type the next one at once. The last text isn't sent: without its backslash, it is empty.
        client.Click("broChatUI/msgInput");
        foreach (var text in new[] { "say \"hi\"", new string('x', 101), "\\" })
        {
            client.Type(text);
            client.Press(Key.Enter);
        }
        Assert.Equal(["say 'hi'", new string('x', 100)], game.a.msgSendQueue.Select(message => message["Content"].str));
        Assert.Equal(1, player.Int("dailyTask", "task11", "current"));

        for (var line = 0; line < 60; line++) Hear($"{line}");
        client.Advance(0.2);
        Assert.Equal((50, "59", "10"), (chat.messageItemList.Count(item => item.Object.Active), chat.messageItemList[0].msgContent.Value, chat.messageItemList[49].msgContent.Value));
        Assert.Equal(0, Garbage.Of(chat.OnFrame));

        // The number of messages is the same as before, but one of them is new.
        Hear("60");
        client.Advance(0.2);
        Assert.Equal("60", chat.messageItemList[0].msgContent.Value);

        // Computer members write in the language of their nation. The player reads them in his own, as in the world's chat.
        game.preferLng = "DE";
        Hear("みなさん、こんにちは！");
        client.Advance(0.2);
        Assert.Equal("Hallo zusammen!", chat.messageItemList[0].msgContent.Value);

        // After twenty messages in less than ten seconds, a member has to wait a minute.
        for (var line = 0; line < 25; line++) Write();
        client.Advance(0.2);
        var sent = game.a.msgSendQueue.Count;
        Write();
        client.Advance(50);
        Write();
        Assert.Equal(sent, game.a.msgSendQueue.Count);
        client.Advance(11);
        Write();
        Assert.Equal(sent + 1, game.a.msgSendQueue.Count);

        void Write()
        {
            chat.msg = "hello";
            chat.sendMessage();
        }

        void Hear(string line)
        {
            game.a.broMsgReceived.Add(Row.Of(("Content", line), ("SenderID", "m2"), ("SenderName", "Old Miller"), ("TS", game.d.serverTime)));
            game.a.trimMsgList(game.a.broMsgReceived);
        }
    }

    private sealed class Silent : ActiveX
    {
        public override void update() { }
    }
}
