using Microsoft.Data.Sqlite;
using Quorvel.Client;
using Quorvel.Tests;

namespace Quorvel.Bench;

/// <summary>What goes wrong while the player plays, and what others do to him.</summary>
sealed partial class Bookkeeper
{
    /// <summary>
    /// The game is killed. The player goes on on his other device, which only knows what the server has heard, or on the same one. Even then, he may have begun to
    /// log in on another device.
    /// </summary>
    private void EndSuddenly()
    {
        var moves = dice.Next(2) == 0;
        Doubt(moves);
        var other = new Device(port) { Name = game.d.username, Password = game.d.password };
        Kill(moves);
        Reconnect();
        if (!moves && dice.Next(2) == 0)
        {
            other.ShakeHands();
            other.LogIn();
        }
        Open();
    }

    private void LoseReplies()
    {
        silent = Math.Min(silent, Played);
        LoseReplies(dice.Next(4));
    }

    /// <summary>The connection breaks in the middle of one of the next requests.</summary>
    private void LoseRequests()
    {
        silent = Math.Min(silent, Played);
        var (left, bytes) = (dice.Next(4), dice.Next(2000));
        if (left == 0) wire.RequestBytes = bytes;
        wire.Request = _ =>
        {
            if (--left == 0) wire.RequestBytes = bytes;
        };
    }

    /// <summary>If this cuts off a request, the game pauses for a few seconds before it uploads anything again.</summary>
    private void RestartServer()
    {
        silent = Math.Min(silent, Played);
        base.RestartServer();
    }

    /// <summary>
    /// The server's next reply takes a while, as it does on most connections. Either it brings news, and the player does something before it arrives, or something
    /// happens on the server that it doesn't report yet.
    /// </summary>
    private void DelayReply()
    {
        var (deed, other) = (Any(QuickDeeds), Any(others));
        var isNews = deed is not null && dice.Next(2) == 0;
        if (isNews) Suffer(other);
        wire.Reply = reply =>
        {
            wire.Reply = static reply => [reply];
            if (isNews) Do(deed);
            else Suffer(other);
            return [reply];
        };
        game.tellSoon();
        Pass(30);
    }

    /// <summary>While the server's disk is full, nobody else can do anything, but the player goes on.</summary>
    private void FillDisk()
    {
        silent = Math.Min(silent, Played);
        server.DiskIsFull = true;
        try
        {
            for (var count = dice.Next(1, 4); count > 0 && Any(QuickDeeds) is { } deed; count--)
            {
                Do(deed);
                Pass(dice.Next(40));
            }
        }
        catch (SqliteException)
        {
            // Something has happened on the battle map, and the server can't store it yet. Its timer tries again a moment later.
        }
        finally
        {
            server.DiskIsFull = false;
        }
    }

    private void Reconnect()
    {
        wire.Request = static _ => { };
        Mend();
    }

    /// <summary>The player may lose what he has done in the last second or, if the game goes on from the server's record, since the server last heard of him.</summary>
    private void Doubt(bool fromServer)
    {
        ledger.Doubt((fromServer ? Math.Min(Played, silent) : Played) - Unsaved);
        silent = long.MaxValue;
    }

    /// <summary>
    /// The server asks the game to log in again, because the game's copy of the player's record is out of date. It does so only in the reply to a heartbeat.
    /// </summary>
    private void LogInOnceMore()
    {
        if (!Await(() => game.sync.allowHeartbeat)) return;
        Doubt(fromServer: true);
        game.needReLogin = true;
        client.Until(() => !client.UI.initFinished, 30);
        Reconnect();
        client.Until(() => client.UI is { initFinished: true, sceneLoaded: true } && game.itemCacheBuilt, 60);
    }

    /// <summary>
    /// An enemy attacks the player, but not while his own army is fighting: those who are already falling would fall again. He isn't robbed while he is poor, either,
    /// because robbers take no more than there is, and not every report says how much that was.
    /// </summary>
    private void Raid()
    {
        if (IsFighting || Names.Resources.Any(store => player.Long(store, "curPoints") < player.Long(store, "maxPoints") / 5)) return;
        var enemy = Any(enemies);
        Arm(enemy);
        Expose(Id);
        server.Fight(enemy, Id, "normal");
    }

    private void SendAway() => president.Ask("ServiceBrotherhoodOperation", $"\"mode\":\"kick\",\"memberID\":\"{Id}\"");
}
