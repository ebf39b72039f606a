/*
 * Checks session logic of a DataEngine put together by hand, without a client or server. Makers
 * and Toasts take the place of analytics and user interface and write down what the game tells
 * them. The constructor wires these to a small database, which single tests then change before
 * calling the method in question. Frames pass only where a test calls OnFrame itself.
 */
using Quorvel.Client;
using Quorvel.Engine;

namespace Quorvel.Tests;

public sealed class SessionTests
{
    private sealed class Makers : AnalysisManager
    {
        public readonly List<string> Told = [];
        /// <summary>
        /// The event category for which logAmpEvent throws; the event is then missing from Told,
        /// because the exception comes before the entry.
        /// </summary>
        public string Refused;

        public override void initAmp(string key, string uuid, string preferLng, string clientLng, string dateKey) => Told.Add($"{key} {uuid} {preferLng} {clientLng} {dateKey}");

        public override void logAmpEvent(string eventCategory, string eventAction, string eventLabel, long value)
        {
            if (eventCategory == Refused) throw new IOException("not now");
            Told.Add($"{eventCategory} {eventAction} {eventLabel} {value}");
        }
    }

    private sealed class Toasts : UIEngine
    {
        public string Shown = "";
        /// <summary>
        /// Appends instead of replacing, so a second, unwanted toast would also break a comparison
        /// with Shown.
        /// </summary>
        public override void toast(string msg, string color) => Shown += $"{color}: {msg}";
    }

    private readonly Makers makers = new();
    private readonly Toasts toasts = new();
    private readonly Stage stage = new();
    private readonly DataEngine game = new();

    public SessionTests()
    {
        // The createTime is 20818 days of 86,400,000 ms less one, the last millisecond of a UTC
        // day. One more would move the date key 20261230, expected below, to the next day.
        game.d = new Database { i = game, uuid = "id-1", db = new XSONObject("{\"playerInfo\":{\"createTime\":1798675199999,\"tutorialFinished\":true,\"notice\":{\"n33bFinished\":true}},\"gameSettings\":{}}") };
        (game.analysisManager, game.u, game.r, game.lng) = (makers, toasts, new RemoteDatabaseX(), new LngManager());
        game.lng.init("EN", game);
        new SceneObject(stage, "game") { Active = false }.Add(game);
    }

    [Fact]
    public void One_event_per_frame_is_logged_and_a_failed_one_doesnt_hold_up_the_others()
    {
        game.analysisEvent("shop", null, "", 3);
        game.analysisEvent("bad", "", "", 0);
        game.analysisException("", isFatal: true);
        game.OnFrame();
        // Until enableFinished is set, a frame logs nothing, but the three events stay queued.
        Assert.Empty(makers.Told);

        game.enableFinished = true;
        makers.Refused = "bad";
        game.OnFrame();
        // The null action and the empty label both arrive as 0.
        Assert.Equal(["shop 0 0 3"], makers.Told);
        // The first of these two frames takes the event bad, whose exception must not escape from
        // OnFrame or put the event back; the second reaches the one behind it.
        game.OnFrame();
        game.OnFrame();
        Assert.Equal(["shop 0 0 3", "EXCEPTION  0 1"], makers.Told);
    }

    [Fact]
    public void The_analytics_log_starts_once_and_only_after_the_server_has_set_a_key()
    {
        game.initAnalysis();
        Assert.Empty(makers.Told);
        game.d.db["gameSettings"].SetField("amplitudeKey", "key");
        game.initAnalysis();
        game.initAnalysis();
        // The double space in the first entry is the empty preferLng, which no one has set yet.
        // INIT2 is there although no frame has run, so it doesn't go through the queue. The third
        // call adds nothing.
        Assert.Equal(["key id-1  EN 20261230", "INIT2   0"], makers.Told);
    }

    /// <summary>
    /// A missing reason and one without a text of its own both fall back to unknownError. Each
    /// failure queues one event, success none, and the session goes on in every case.
    /// </summary>
    [Theory]
    [InlineData("\"request\":\"success\"", "", 0)]
    [InlineData("\"request\":\"failed\"", "unknownError", 1)]
    [InlineData("\"request\":\"failed\",\"failReason\":\"usernameTaken\"", "usernameTaken", 1)]
    [InlineData("\"request\":\"failed\",\"failReason\":\"somethingNew\"", "unknownError", 1)]
    public void A_refusal_is_explained_in_a_toast(string reply, string key, int events)
    {
        // The doubled braces yield literal ones around the reply, making it a complete JSON
        // object.
        game.showErrorInfo(new BSONObject($"{{{reply}}}"));
        Assert.Equal(key == "" ? "" : "red: " + game.lng.getText(key), toasts.Shown);
        Assert.Equal(events, game.analysisQueue.Count);
        Assert.True(game.r.globalStatus);
    }

    /// <summary>
    /// Unlike other refusals, this one shows no toast: its text goes to maintenanceMsg and
    /// globalStatus turns false.
    /// </summary>
    [Fact]
    public void A_log_in_on_another_device_ends_the_session()
    {
        game.showErrorInfo(new BSONObject("{\"request\":\"failed\",\"failReason\":\"multiLogin\"}"));
        Assert.Equal(("", false, game.lng.getText("multiLogin")), (toasts.Shown, game.r.globalStatus, game.r.maintenanceMsg));
    }

    [Fact]
    public void A_player_keeps_his_language_when_the_devices_language_changes()
    {
        // No language is preferred yet, so the first check adopts the device's. The second finds
        // TW already set and ignores FR.
        game.clientLng = "TW";
        game.dbLngCheck();
        Assert.Equal(("TW", "zh-CHT"), (game.preferLng, game.translationTargetLng));
        game.clientLng = "FR";
        game.dbLngCheck();
        Assert.Equal("TW", game.preferLng);
    }

    [Theory]
    [InlineData("EN", true)]
    [InlineData("JP", false)]
    public void The_news_about_each_version_is_shown_once_and_only_in_languages_that_have_it(string language, bool shown)
    {
        var notice = toasts.ENUpgradeNotice = new SceneObject(stage, "news") { Active = false };
        game.preferLng = language;
        foreach (var version in new[] { "1", "2" })
        {
            game.clientVersion = version;
            game.checkUpgradeNotice();
            Assert.Equal(shown, notice.Active);
            // Hidden by hand, as a player would close it, so that the next check could reveal a
            // second showing. Version 2 then has to bring the news again, in EN only.
            notice.Active = false;
            game.checkUpgradeNotice();
            Assert.False(notice.Active);
        }
    }

    [Fact]
    public void A_new_player_is_told_only_about_versions_newer_than_his_first()
    {
        var notice = toasts.ENUpgradeNotice = new SceneObject(stage, "news") { Active = false };
        var player = game.d.db["playerInfo"];
        (game.preferLng, game.clientVersion) = ("EN", "1");
        player.SetField("tutorialFinished", false);
        player["notice"].SetField("n33bFinished", false);
        // Called during the tutorial, this shows nothing but marks version 1 as known. That is why
        // the same version stays silent once the tutorial is over, and version 2 doesn't.
        game.checkUpgradeNotice();
        player.SetField("tutorialFinished", true);
        player["notice"].SetField("n33bFinished", true);
        game.checkUpgradeNotice();
        Assert.False(notice.Active);
        game.clientVersion = "2";
        game.checkUpgradeNotice();
        Assert.True(notice.Active);
    }
}
