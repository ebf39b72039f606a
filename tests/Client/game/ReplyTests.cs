/*
 * Feeds server replies to the game's callbacks and checks what they leave in the player's data,
 * the files, the preferences and the interface. Two tests put replies into the game's queues and
 * drive its check methods step by step; the others call a callback directly. The constructor
 * builds the same starting point for each case: a small database, a temporary folder and a waiting
 * sign that is already on. Preferences and the masking key are static, so Dispose saves the former
 * and resets the latter before the folder goes.
 */
using System.Collections.Concurrent;
using System.Reflection;
using Quorvel.Client;
using Quorvel.Engine;

namespace Quorvel.Tests;

/// <summary>How the game state handles the server's replies.</summary>
[Collection(ClientTrees.Name)]
public sealed class ReplyTests : IDisposable
{
    private readonly TemporaryFolder folder = new();
    /// <summary>
    /// The callbacks write into these branches. The list of attack reports starts empty, so a test
    /// can count what the replies have added.
    /// </summary>
    private readonly GameState game = new("""{"playerInfo":{"dailyTask":{}},"interact":{},"battles":{"attackReports":[],"protected":false}}""");

    public ReplyTests()
    {
        Preferences.Open(folder.Path);
        // Both paths lie one level below the temporary folder. A file name that begins with "../"
        // would still end up inside that folder, where a search from its top finds it.
        game.dataFolder = game.persistentPath = Directory.CreateDirectory(Path.Combine(folder.Path, "data")).FullName;
        game.d.vault = new PasswordVault(new KeyFile(Path.Combine(folder.Path, "key")));
        game.r = new RemoteDatabaseX { i = game };
        // Two files are awaited, so a test can tell whether a received file has removed its own
        // entry or left both.
        game.fio = new FileIO { md5CheckFailed = new BSONObject("""{"citiesHash":1,"songmp3":1}""") };
        game.sync = new ToldChanges();
        // The sign starts switched on, because otherwise a callback that doesn't switch it off
        // would go unnoticed.
        game.UI.waiting = true;
    }

    public void Dispose()
    {
        Preferences.Save();
        // The key outlives the test that sets it, and a later test would mask its numbers with it.
        XSONObject.memkey = 0;
        folder.Dispose();
    }

    /// <summary>No reply holds up the next one, whatever it contains or lacks.</summary>
    [Theory]
    [InlineData("failed", "null")]
    [InlineData("success", null)]
    [InlineData("success", "null")]
    [InlineData("success", "\"?\"")]
    [InlineData("success", "-1")]
    [InlineData("success", "[7]")]
    [InlineData("success", "{}")]
    [InlineData(null, null)]
    public void Every_operation_that_handles_a_reply_lets_the_next_reply_follow(string? request, string? content)
    {
        // Each field gets the same content, whatever type its operation expects, so that a number
        // or a list turns up where an object is needed.
        string[] fields = ["battleFinale", "oppPlayers", "protectUntil", "protected", "shieldNextAvaiable", "targetPlayer", "urid", "keyList", "activeArenaData",
            "worldDominationRank", "playerHonorRank", "uuid", "username", "password", "invitationCode", "failReason", "fileName", "playerUpdate"];
        // A real Sync replaces the recording one, so whatever an operation sets off there is
        // exercised too.
        game.sync = new Sync { i = game };

        // These methods are left out: their parameters have the same types as those of the operations, but the server's replies never name them.
        string[] others = [nameof(DataEngine.holdNonBlocking), nameof(DataEngine.finishNonBlocking), nameof(DataEngine.showErrorInfo), nameof(DataEngine.analysisEventMain)];
        // Operations are found by their signature: public, void, with a single parameter of one of
        // the two reply types. A new operation is covered without being listed, but a method of
        // that shape that no reply names has to join the exclusions above.
        var operations = typeof(DataEngine).GetMethods(BindingFlags.Public | BindingFlags.Instance).Where(operation => operation.ReturnType == typeof(void)
            && !others.Contains(operation.Name) && operation.GetParameters() is [{ ParameterType: var taken }] && (taken == typeof(BSONObject) || taken == typeof(ResponseData))).ToArray();
        // If the filter matched nothing, the next check would pass without having tested anything.
        Assert.True(operations.Length > 30);
        Assert.Equal("", string.Join(' ', operations.Where(HoldsTheLine).Select(operation => operation.Name)));

        bool HoldsTheLine(MethodInfo operation)
        {
            var reply = Row.Of(("cmd", operation.Name));
            if (request is not null) reply.AddField("request", request);
            // A null content leaves the fields out altogether, whereas the text "null" adds them
            // with a JSON null.
            if (content is not null)
                foreach (var name in fields) reply.AddField(name, new BSONObject(content));
            if (operation.GetParameters()[0].ParameterType == typeof(BSONObject)) return Holds(game.r.nonBlockingResults, reply, game.checkNonblockingResults, game.finishNonBlocking);

            reply.With(("c", "bluebird"), ("xioServerURI", "a@1"), ("b", true));
            // The frame carries the reply and a body of one byte. Its leading length is cut off,
            // as ResponseData is given only what follows it.
            var file = new ResponseData(game.r, Frame.Join(reply, [1])[Frame.LengthSize..]);
            return Holds(game.r.nonBlockingBinaryResults, file, game.checkNonblockingBinaryResult, game.finishNonBlocking);
        }

        // Returns true if the reply is still queued after its operation had time to finish. The
        // first step hands it over, and the second removes it only if it is finished. A stuck
        // reply is then finished by hand and cleared with one more step, so that the next
        // operation starts with an empty queue and isn't blamed for this one.
        static bool Holds<T>(ConcurrentQueue<T> line, T reply, Action step, Action<T> finish)
        {
            line.Enqueue(reply);
            step();
            // Some operations work on other threads.
            SpinWait.SpinUntil(() => Gear.allDone, Device.Patience);
            step();
            if (line.IsEmpty) return false;
            finish(reply);
            step();
            return true;
        }
    }

    /// <summary>
    /// In the last two cases, cmd is missing or is a list instead of a text, so there is no name to
    /// log and the queue's own label is expected.
    /// </summary>
    [Theory]
    [InlineData("""{"cmd":"loginTestCallback","request":"success","uuid":"../id-3"}""", "ExceptionHandler")]
    [InlineData("""{"cmd":"droppedCallback","request":"success"}""", "droppedCallback")]
    [InlineData("""{"request":"success"}""", "nonBlocking")]
    [InlineData("""{"cmd":[7]}""", "nonBlocking")]
    public void A_reply_that_fails_or_names_no_operation_is_logged_and_the_next_one_follows(string reply, string line)
    {
        using var log = new LogLines();
        xDebug.allowLog = xDebug.allowRLog = true;
        game.r.nonBlockingResults.Enqueue(new BSONObject(reply));
        game.r.nonBlockingResults.Enqueue(new BSONObject("""{"cmd":"setInvitationCallback","request":"success","invitationCode":"Q7"}"""));
        game.rtsX = new RTSX();
        game.rtsX.nonBlockingResults.Enqueue(new BSONObject(reply));
        game.rtsX.nonBlockingResults.Enqueue(new BSONObject("""{"ServiceName":"Heartbeat","request":"success"}"""));
        // Only a handled heartbeat reply should clear this, which shows that the second reply got
        // its turn.
        game.rtsX.heartbeatWaiting = true;

        // Three steps are just enough: the first hands over the bad reply, the second removes it,
        // and the third hands over the good one.
        for (var step = 0; step < 3; step++)
        {
            game.checkNonblockingResults();
            game.checkRTSNonblockingResults();
        }

        Assert.Contains(log.Errors, error => error.Contains(line));
        Assert.Equal(("Q7", false), (game.d.db["interact"]["invitationCode"]?.str, game.rtsX.heartbeatWaiting));
    }

    /// <summary>
    /// Only a lost arena battle ends the pulling. A won one brings opponents and leaves the flag
    /// set, and a normal battle touches neither, even with 3 stars.
    /// </summary>
    [Theory]
    [InlineData("arena", 0, false, false)]
    [InlineData("arena", 3, true, true)]
    [InlineData("normal", 3, false, true)]
    public void Each_battles_report_is_filed_and_a_victory_in_the_arena_brings_new_opponents(string mode, int stars, bool opponents, bool pulling)
    {
        var screen = game.u.ctlArenaMatchUI = new CtlArenaMatchUI { pullingData = true };

        game.normalBattleCallback(new BSONObject($$"""{"request":"success","battleFinale":{"mode":"{{mode}}","stars":{{stars}} },"oppPlayers":{"arenaRank":4} }"""));
        // The failed reply must add no report, so the count below stays at 1.
        game.normalBattleCallback(new BSONObject("""{"request":"failed"}"""));

        Assert.Equal(stars, game.d.db["battles"]["attackReports"][0]["stars"].GetNumber());
        Assert.Equal((1, opponents, opponents, pulling),
            (game.d.db["battles"]["attackReports"].Count, game.arenaMatchData is not null, screen.dataReceieved, screen.pullingData));
    }

    [Fact]
    public void Shield_times_keep_their_64_bits()
    {
        // Both times are far above 2,147,483,647, the largest 32-bit integer, and their last
        // digits would be lost in a float.
        game.protectStartCallback(new BSONObject("""{"request":"success","protectUntil":1798600000123,"protected":true,"shieldNextAvaiable":1798700000123}"""));
        // A failed reply must change nothing, although it carries all three fields.
        game.protectStartCallback(new BSONObject("""{"request":"failed","protectUntil":0,"protected":false,"shieldNextAvaiable":0}"""));

        Assert.Equal((1798600000123, 1798700000123, true), (game["battles.protectUntil"], game["battles.shieldNextAvaiable"], game.d.db["battles"]["protected"].b));
    }

    [Theory]
    [InlineData("""{"request":"success","oppPlayers":{"a":{}}}""", true)]
    [InlineData("""{"request":"success"}""", false)]
    [InlineData("""{"request":"failed","oppPlayers":{"a":{}}}""", false)]
    public void The_expedition_opens_only_if_the_server_sends_opponents_but_the_waiting_sign_always_disappears(string reply, bool opens)
    {
        // The window starts hidden, so it can only be visible afterwards if the callback has
        // opened it.
        game.u.expeditionUI = new SceneObject(new Stage(), "expeditionUI") { Active = false };

        game.getExpeditionMatchCallback(new BSONObject(reply));

        Assert.Equal((opens, opens, false), (game.u.expeditionUI.Active, game.expeditionOppList is not null, game.UI.waiting));
    }

    [Fact]
    public void Ranks_are_stored_and_the_players_own_rank_is_masked()
    {
        // With a key of 0, a masked rank would equal the plain one and the test would prove
        // nothing.
        XSONObject.memkey = 0x5DEECE66D;
        game.getRankCallback(new BSONObject("""{"request":"success","worldDominationRank":[{"ubid":"b"}],"playerHonorRank":77}"""));

        // The cast keeps the key's low 32 bits, 0xDEECE66D. Applying the same XOR a second time
        // restores 77.
        Assert.Equal(77, game.playerHonorRank ^ (int)XSONObject.memkey);
        Assert.Equal((true, "b"), (game.playerHonorRankReceived, game.wwBrotherhoodRankArray[0]["ubid"].str));
    }

    /// <summary>
    /// The backslashes are unescaped twice: C# turns the four into two, and JSON turns those into
    /// one, so the name is a\b. Storing citiesHash removes its entry, while songmp3 is stored but
    /// both entries stay.
    /// </summary>
    [Theory]
    [InlineData("citiesHash", true, 1)]
    [InlineData("songmp3", true, 2)]
    [InlineData("../citiesHash", false, 2)]
    [InlineData("a\\\\b", false, 2)]
    [InlineData("", false, 2)]
    public void A_received_file_is_stored_only_in_the_players_folder(string name, bool stored, int awaited)
    {
        var frame = Frame.Join(new BSONObject($$"""{"c":"bluebird","xioServerURI":"a@1","b":true,"fileName":"{{name}}"}"""), [1, 2, 3]);
        var reply = new ResponseData(game.r, frame[Frame.LengthSize..]);

        game.getFileCallback(reply);

        var files = () => Directory.GetFiles(folder.Path, "*.bytes", SearchOption.AllDirectories);
        // The file and the list of awaited files may change after the callback has returned, so
        // the test waits for both.
        if (stored) Assert.True(SpinWait.SpinUntil(() => files().Length == 1 && game.fio.md5CheckFailed.Count == awaited, Device.Patience));
        Assert.Equal(stored ? [Path.Combine(game.persistentPath, name + ".bytes")] : [], files());
        Assert.Equal(awaited, game.fio.md5CheckFailed.Count);
    }

    [Fact]
    public void Logging_in_to_another_account_stores_it_only_once_and_restarts_the_game()
    {
        game.loginTestCallback(new BSONObject("""{"request":"failed","failReason":"authenticationFailed"}"""));
        Assert.Equal((false, false), (game.needRestart, game.UI.waiting));
        Assert.Equal(["red authenticationFailed"], game.UI.Toasts);

        var reply = new BSONObject("""{"request":"success","uuid":"id-2","username":"ben","password":"secret"}""");
        game.loginTestCallback(reply);
        var (list, file) = (Preferences.GetText("localAccounts"), File.ReadAllText(Path.Combine(game.dataFolder, "id-2", "auth.db")));
        Assert.True(game.needRestart);
        // The account is stored in the list and in its own folder, and neither may contain the
        // readable password.
        Assert.DoesNotContain("secret", list + file);
        Assert.Equal(("id-2", "secret"), (new BSONObject(list)["id-2"]["prefix"].str, game.d.vault.reveal(new BSONObject(file)["password"].str)));

        game.loginTestCallback(reply);
        // The whole text is compared, so a second entry or a rewritten password would show up.
        Assert.Equal(list, Preferences.GetText("localAccounts"));

        // In the meantime, the account has been given a new password.
        reply.SetField("password", "better");
        game.loginTestCallback(reply);
        // The list is keyed by account, but the file holds one account alone. Wrapping the file's
        // text under "id-2" lets the same check read both.
        Assert.All([Preferences.GetText("localAccounts"), "{\"id-2\":" + File.ReadAllText(Path.Combine(game.dataFolder, "id-2", "auth.db")) + "}"],
            stored => Assert.Equal("better", game.d.vault.reveal(new BSONObject(stored)["id-2"]["password"].str)));

        reply.SetField("uuid", "../id-3");
        // This uuid would lead out of the data folder, so the login has to fail instead of writing
        // there.
        Assert.Throws<ArgumentException>(() => game.loginTestCallback(reply));
        // The list is complete, so it also shows that the three successful logins displayed no
        // message.
        Assert.Equal(["red authenticationFailed", "red unknownError"], game.UI.Toasts);
    }

    /// <summary>
    /// Even a successful reply can rule out revenge, namely when the target can't be attacked.
    /// </summary>
    [Theory]
    [InlineData("""{"request":"success","targetPlayer":{"isPlayerAttackable":false}}""", "red playerInShield")]
    [InlineData("""{"request":"failed","failReason":"verificationFailed"}""", "red DeedTooLate")]
    public void The_player_is_told_why_he_cant_take_revenge(string reply, string message)
    {
        game.getTargetMatchCallback(new BSONObject(reply));
        Assert.Equal([message], game.UI.Toasts);
    }

    /// <summary>His brotherhood's war has just ended, or the brotherhood that he wants to join has just found its last member.</summary>
    [Fact]
    public void Whoever_comes_a_moment_too_late_reads_that_something_has_changed()
    {
        var refused = new BSONObject("""{"request":"failed","failReason":"verificationFailed"}""");
        game.brotherhoodRandomMemberMatchCallback(refused);
        game.applyBrotherhoodCallback(refused);
        Assert.Equal(["red DeedTooLate", "red DeedTooLate"], game.UI.Toasts);
    }

    /// <summary>
    /// Here verificationFailed means a refused invitation, not a deed that came too late as in
    /// other callbacks. A reason such as serviceUnavailable is shown under its own name.
    /// </summary>
    [Theory]
    [InlineData("""{"request":"success","invitationCode":"Q7"}""", "green InvitationActivated", "Q7")]
    [InlineData("""{"request":"failed","failReason":"verificationFailed"}""", "red InvitationRefused", null)]
    [InlineData("""{"request":"failed","failReason":"serviceUnavailable"}""", "red serviceUnavailable", null)]
    public void An_invitation_is_stored_or_the_player_is_told_why_it_was_refused(string reply, string message, string? code)
    {
        game.setInvitationCallback(new BSONObject(reply));

        Assert.Equal([message], game.UI.Toasts);
        Assert.Equal(code, game.d.db["interact"]["invitationCode"]?.str);
    }
}
