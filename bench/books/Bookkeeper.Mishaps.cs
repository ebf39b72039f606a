using Quorvel.Client;
using Quorvel.Tests;

namespace Quorvel.Bench;

/// <summary>What goes wrong while the player plays, and what others do to him.</summary>
sealed partial class Bookkeeper
{
    /// <summary>The game is killed. It goes on on the same device or, more often, on the player's other one, which only knows what the server has heard.</summary>
    private void EndSuddenly()
    {
        var moves = dice.Next(3) > 0;
        Doubt(moves);
        Kill(moves);
        Mend();
        Open();
    }

    private void LoseReplies()
    {
        silent = Math.Min(silent, Now);
        LoseReplies(dice.Next(4));
    }

    /// <summary>The connection breaks in the middle of the next requests.</summary>
    private void CutRequests()
    {
        silent = Math.Min(silent, Now);
        wire.RequestBytes = dice.Next(2000);
    }

    /// <summary>The player begins to log in on another device, but then goes on here.</summary>
    private void LookIn()
    {
        var other = new Device(port) { Name = game.d.username, Password = game.d.password };
        other.ShakeHands();
        other.LogIn();
        Doubt(fromServer: false);
        Kill(false);
        Mend();
        Open();
    }

    /// <summary>The player may lose what he has done in the last second or, if the game goes on from the server's record, since the server last heard of him.</summary>
    private void Doubt(bool fromServer)
    {
        ledger.Doubt((fromServer ? Math.Min(Now, silent) : Now) - Unsaved);
        silent = long.MaxValue;
    }

    /// <summary>The server asks the game to log in again, because the game's copy of the player's record is out of date.</summary>
    private void LogInOnceMore()
    {
        Doubt(fromServer: true);
        game.needReLogin = true;
        client.Until(() => !client.UI.initFinished, 30);
        Mend();
        client.Until(() => client.UI is { initFinished: true, sceneLoaded: true } && game.itemCacheBuilt, 60);
    }

    /// <summary>An enemy attacks the player, but not while his own army is fighting: those who are already falling would fall again.</summary>
    private void Raid()
    {
        if (IsFighting) return;
        var enemy = Any(enemies);
        Arm(enemy);
        Expose(Id);
        if (server.Fight(enemy, Id, "normal") is not { } report) return;
        ledger.EnterEvent("raid", new(("soldiers", -Holdings.Soldiers(report["defenderUnitsLost"])), ("lent soldiers", -Lent(report["defenderBroUnitsLost"])),
            ("money", -report.Long("oppLootMoney")), ("material", -report.Long("oppLootMaterial")), ("civilizationRes", -report.Long("oppLootCivRes"))), Now);
    }

    private void SendAway() => president.Ask("ServiceBrotherhoodOperation", $"\"mode\":\"kick\",\"memberID\":\"{Id}\"");
}
