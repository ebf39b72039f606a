using Quorvel.Client;

namespace Quorvel.Tests;

public static class OrderAnswers
{
    /// <summary>
    /// Answers the player's order for this command, as the server would. An order stays in the player's record until it has
    /// been answered. Returns the order's key.
    /// </summary>
    /// <param name="fields">The fields of the answer as JSON, without the outer braces.</param>
    /// <param name="again">The key of an order that has already been answered, if the answer should come a second time.</param>
    public static string Answer(this DataEngine game, string command, string fields, string again = null)
    {
        var key = again ?? game.d.db["playerInfo"]["orders"].list.FirstOrDefault(order => order.Text("command") == command)?.Text("request", "syncKey") ?? "";
        game.r.nonBlockingResults.Enqueue(new BSONObject($"{{{fields}}}").Set(("syncKey", key), ("cmd", command + "Callback")));
        // One step hands the answer over, and the next one removes it from the queue.
        for (var step = 0; step < 2; step++) game.checkNonblockingResults();
        return key;
    }
}
