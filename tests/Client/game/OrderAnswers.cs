using Quorvel.Client;

namespace Quorvel.Tests;

public static class OrderAnswers
{
    /// <summary>The server answers what was ordered by that command. The fields are JSON, without the outer braces. Returns the order's key, with which the answer can come again.</summary>
    public static string Answer(this DataEngine game, string command, string fields, string again = null)
    {
        var key = again ?? game.d.db["playerInfo"]["orders"].list.FirstOrDefault(order => order.Text("command") == command)?.Text("request", "syncKey") ?? "";
        game.r.nonBlockingResults.Enqueue(new BSONObject($"{{{fields}}}").Set(("syncKey", key), ("cmd", command + "Callback")));
        // One step hands it over, the next one takes it off.
        for (var step = 0; step < 2; step++) game.checkNonblockingResults();
        return key;
    }
}
