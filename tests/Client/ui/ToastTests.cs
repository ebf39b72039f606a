/*
 * Checks the order in which messages appear, how long they stay, how they fade and sound, and what
 * may interrupt, delay or remove them. Each test case has its own client, posts messages through
 * client.UI and moves the time on with Advance or Until. Shown reads the words on the screen,
 * Strength tells whether they have begun to fade, and Told records a whole sequence. The last two
 * tests deal with the list of rewards and with the cover that blocks input while the game waits.
 */
using Quorvel.Client;
using Quorvel.Engine;

namespace Quorvel.Tests;

[Collection(ClientTrees.Name)]
public class ToastTests : IDisposable
{
    private readonly TestClient client = new();

    public void Dispose() => client.Dispose();

    /// <summary>
    /// Null means that the toaster is hidden. A message that is fading still counts as shown.
    /// </summary>
    private string Shown => client.Shows("toaster") ? client.Text("toaster/toasterText") : null;

    /// <summary>The messages that are shown within the given number of seconds.</summary>
    private List<string> Told(double seconds)
    {
        List<string> told = [];
        for (var passed = 0.0; passed < seconds; passed += 0.1)
        {
            client.Advance(0.1);
            // A message stays for many samples but is noted once, when it differs from the one
            // noted last. Two equal messages in a row would therefore appear as one.
            if (Shown is { } message && message != told.LastOrDefault()) told.Add(message);
        }
        return told;
    }

    /// <summary>
    /// The opacity of the message's background: 1 until the message begins to fade, and less
    /// afterwards.
    /// </summary>
    private float Strength => client.Find("toaster/toasterBack").Get<Panel>().Alpha;

    [Fact]
    public void Messages_follow_one_another_and_only_the_last_one_fades()
    {
        // Equal messages in a row count as one, so five calls give three messages. "one" is seen
        // at 0.1 seconds, "two" at 1.6 and "three" at 3.1. With nothing behind it, "three" is
        // fading at 5.0.
        client.UI.toast("one", "red");
        client.UI.toast("one", "red");
        client.UI.toast("two", "green");
        client.UI.toast("three", "normal");
        client.UI.toast("three", "normal");
        client.Advance(0.1);
        Assert.Equal("one", Shown);
        client.Advance(1.5);
        Assert.Equal(("two", 1), (Shown, Strength));
        client.Advance(1.5);
        Assert.Equal("three", Shown);
        client.Advance(1.9);
        Assert.Equal("three", Shown);
        Assert.InRange(Strength, 0.1f, 0.9f);

        // The same words again, while they are fading, bring the message back to full strength and
        // start its time anew: it is still strong after 1.4 seconds and gone after 2.7.
        client.UI.toast("three", "normal");
        client.Advance(0.1);
        Assert.Equal(1, Strength);
        client.Advance(1.3);
        Assert.Equal(1, Strength);
        client.Advance(1.3);
        Assert.Null(Shown);
    }

    /// <summary>
    /// After 2.2 seconds the short messages, with 17 English or 10 Japanese characters, must have
    /// begun to fade. The long ones, with 31 and 20, must still be at full strength.
    /// </summary>
    [Theory]
    [InlineData("The city is open.", false)]
    [InlineData("During a war, nobody can leave.", true)]
    [InlineData("都市が開かれました。", false)]
    [InlineData("戦争中は、脱退・昇格・降格ができません。", true)]
    public void A_message_that_takes_longer_to_read_stays_longer(string message, bool isLong)
    {
        client.UI.toast(message, "green");
        client.Advance(2.2);
        Assert.Equal(isLong, Strength == 1);
    }

    /// <summary>Nothing else tells the player what this message says, so he must have time to read all of it. It never holds up the next message.</summary>
    [Fact]
    public void A_very_long_message_stays_until_it_has_been_read()
    {
        var refusal = client.Game.lng.getText("BroWantedRefused");
        client.UI.toast(refusal, "red");
        client.Advance(7);
        Assert.Equal((refusal, 1), (Shown, Strength));
        // The refusal would stay on if it were alone, but a new message takes its place within 0.1
        // seconds.
        client.UI.toast("next", "normal");
        client.Advance(0.1);
        Assert.Equal("next", Shown);
    }

    /// <summary>In a window, the message may be in front of what he wants to see next.</summary>
    [Fact]
    public void A_very_long_message_disappears_when_the_player_goes_on()
    {
        client.UI.toast(client.Game.lng.getText("BroWantedRefused"), "red");
        client.Advance(1);
        // A click after only one second doesn't remove the message, which is still at full
        // strength three seconds later. The second click, after four seconds, does.
        client.Click(client.Find("toaster").ScreenPoint());
        client.Advance(3);
        Assert.Equal(1, Strength);
        client.Click(client.Find("toaster").ScreenPoint());
        client.Advance(1);
        Assert.Null(Shown);
    }

    /// <summary>A lost battle doesn't sound like a refusal, and an attack on the city sounds like neither.</summary>
    [Fact]
    public void Each_kind_of_bad_news_has_a_sound_of_its_own()
    {
        var heard = new List<string>();
        // Keeps what follows the last slash of a clip's name. Without a slash LastIndexOf gives
        // -1, so the range starts at 0 and the whole name is kept.
        client.Stage.Sound.Started += clip => heard.Add(clip.Name[(clip.Name.LastIndexOf('/') + 1)..]);
        client.UI.toast("refused", "red");
        client.UI.toast("attacked", "red", "alarm");
        client.UI.tellBattle("lost", 0, null);
        client.Advance(6);
        // Sorting makes the order of the sounds irrelevant, but each of the three must be heard
        // exactly once. Other sounds are ignored.
        Assert.Equal(["alarm", "defeat", "error"], heard.Where(static name => name is "alarm" or "defeat" or "error").Order());
    }

    /// <summary>A lively chat mustn't hold up the news.</summary>
    [Fact]
    public void What_players_write_waits_for_the_games_own_messages_and_the_oldest_lines_are_dropped()
    {
        for (var line = 1; line <= 9; line++) client.UI.quote("Ben", $"{line}");
        client.UI.toast("Rome is yours.", "green");
        client.UI.toast("Paris is yours.", "green");
        Assert.Equal(["Ben: 1", "Rome is yours.", "Paris is yours.", "Ben: 6", "Ben: 7", "Ben: 8", "Ben: 9"], Told(14));
    }

    /// <summary>The game's own messages have numbers and colors.</summary>
    [Fact]
    public void What_players_write_is_shown_as_they_typed_it()
    {
        client.UI.quote("Ben", "at 1430 <color=red>");
        client.UI.toast("<color=red>+1430</color>", "green");
        client.Until(() => Shown == "Ben: at 1430 <color=red>", 1);
        Assert.True(IsPlain());
        client.Until(() => Shown == "<color=red>+1430</color>", 4);
        Assert.False(IsPlain());

        // Switches both kinds of formatting off and compares the widths: if nothing changes, the
        // text was already plain. The switches stay off, so the second check also proves that the
        // next message sets them again.
        bool IsPlain()
        {
            var text = client.Find("toaster/toasterText").Get<Text>();
            var width = text.PreferredWidth;
            text.RichText = text.Thousands = false;
            return width == text.PreferredWidth;
        }
    }

    [Fact]
    public void The_sign_of_a_message_that_opens_a_report_disappears_with_the_words()
    {
        client.UI.tellBattle("Victory", 3, "report");
        client.Until(() => client.Shows("toaster/more"), 1);
        // The wait ends at the first moment when the words are invisible, so a sign that faded
        // more slowly would be caught.
        client.Until(() => client.Find("toaster/toasterText").Get<Text>().Alpha == 0, 9);
        Assert.Equal(0, client.Find("toaster/more").Get<Image>().Alpha);
    }

    [Fact]
    public void A_delay_is_given_in_tenths_of_a_second_and_an_empty_message_isnt_shown()
    {
        client.UI.toast("", "red");
        client.UI.toast("later", "red", 10);
        client.Advance(0.9);
        // Covers both cases: the empty message had no delay and would be visible by now, and the
        // other one is due after 10 tenths, which is 1 second.
        Assert.Null(Shown);
        client.Advance(0.2);
        Assert.Equal("later", Shown);
    }

    [Fact]
    public void A_victory_interrupts_an_ordinary_message_which_is_shown_again_afterwards()
    {
        client.UI.toast("+10 points", "green");
        client.Advance(0.2);
        client.UI.toast("later", "green");
        client.UI.celebrate("Victory", "won3", "victory");
        client.UI.celebrate("Level 2", "btnKing", "success");
        // A celebration takes effect only when time passes, so the ordinary message is still
        // there.
        Assert.Equal("+10 points", Shown);
        // Both great moments come first, in the order of their calls. Then the interrupted message
        // returns, before the one that was waiting behind it.
        Assert.Equal(["Victory", "Level 2", "+10 points", "later"], Told(8));
    }

    [Fact]
    public void The_sign_of_a_great_moment_is_never_shown_with_the_next_message()
    {
        client.UI.celebrate("Level 2", "btnKing", "success");
        client.UI.toast("+10 points", "green");
        client.Until(() => Shown == "Level 2", 1);
        client.Until(() => Shown == "+10 points", 4);
        Assert.False(client.UI.ctlMoment.Object.Active);
    }

    /// <summary>
    /// The outdated message is either on the screen or waiting behind another one. In both cases
    /// the victory removes it for good, whereas an ordinary message that was interrupted returns.
    /// </summary>
    [Theory, InlineData(false), InlineData(true)]
    public void As_soon_as_a_battle_is_won_no_message_says_that_it_is_still_going_on(bool isShown)
    {
        var waits = client.Game.lng.getText("BattleNeedWait");
        if (!isShown) client.UI.toast("+10 points", "green");
        client.UI.toast(waits, "red");
        client.Advance(0.2);
        Assert.Equal(isShown ? waits : "+10 points", Shown);
        client.UI.tellBattle("Victory", 3, null);
        Assert.Equal(isShown ? ["Victory"] : ["Victory", "+10 points"], Told(6));
    }

    [Fact]
    public void What_happens_while_a_player_reads_the_news_is_announced_afterwards()
    {
        client.UI.toast("+10 points", "green");
        client.Advance(0.2);
        client.UI.announcementUI.Active = true;
        client.UI.toast("later", "green");
        client.UI.celebrate("Level 2", "btnKing", "success");
        client.Advance(0.2);
        Assert.Equal("+10 points", Shown);
        client.Advance(5);
        // The message that was already visible ran out as usual, but the two posted after the
        // window opened are held back.
        Assert.Null(Shown);

        client.UI.announcementUI.Active = false;
        client.Advance(0.2);
        // The great moment comes first, although it was posted after "later".
        Assert.Equal("Level 2", Shown);
        client.Advance(2.2);
        Assert.Equal("later", Shown);
    }

    [Fact]
    public void Rewards_disappear_from_their_list_after_a_moment_and_the_empty_list_is_soon_hidden()
    {
        client.UI.toastMsgFast.toast("+50");
        client.UI.toastMsgFast.toast("+3");
        client.UI.fastToastUI.Active = true;
        client.Advance(1);
        // Rewards stand in the list together instead of waiting for one another. They are there
        // after 1 second and gone after 2.2, and the empty list is hidden by 3.
        Assert.Equal(["+50", "+3"], client.Find("fastToastUI/fastToasts").Children.Select(c => c.GetInChildren<Text>().Value));
        client.Advance(1.2);
        Assert.Empty(client.Find("fastToastUI/fastToasts").Children);
        Assert.True(client.Shows("fastToastUI"));
        client.Advance(0.8);
        Assert.False(client.Shows("fastToastUI"));
    }

    [Fact]
    public void Nothing_can_be_pressed_while_the_game_waits_and_a_sign_appears_after_a_moment()
    {
        client.UI.waiting = true;
        client.Advance(0.1);
        Assert.Contains("covered", client.Find("startUI/trialChoice").OutOfReach);
        // The cover works at once, but its sign appears only later, between 0.1 and 0.6 seconds,
        // so a short wait shows no sign.
        Assert.False(client.Shows("waitUI/sign"));
        client.Advance(0.5);
        Assert.True(client.Shows("waitUI/sign"));
        Assert.NotEmpty(client.Text("waitUI/notice"));
        // Keys must be blocked as well as clicks.
        client.Press(Key.Enter);
        Assert.False(client.Shows("quitUI"));
        client.UI.waiting = false;
        client.Advance(0.1);
        Assert.Null(client.Find("startUI/trialChoice").OutOfReach);
    }
}
