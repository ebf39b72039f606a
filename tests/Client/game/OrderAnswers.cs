using Quorvel.Client;

namespace Quorvel.Tests;

public static class OrderAnswers
{
    /// <summary>
    /// Answers the player's order for this command, as the server would. The fields of the answer are JSON, without the
    /// outer braces. Returns the order's key, with which the answer can be repeated.
    /// </summary>
    public static string Answer(this DataEngine game, string command, string fields, string again = null)
    {
        var key = again ?? game.d.db["playerInfo"]["orders"].list.FirstOrDefault(order => order.Text("command") == command)?.Text("request", "syncKey") ?? "";
        game.r.nonBlockingResults.Enqueue(new BSONObject($"{{{fields}}}").Set(("syncKey", key), ("cmd", command + "Callback")));
        // One step hands the answer over, and the next one removes it from the queue.
        for (var step = 0; step < 2; step++) game.checkNonblockingResults();
        return key;
    }
}
