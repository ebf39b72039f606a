namespace Quorvel.Client;

/// <summary>Lets a player who waits on a screen for the server or for other players soon see what they have done.</summary>
public static class Impatience
{
    /// <summary>How many seconds pass between two heartbeats while the player waits.</summary>
    private const float Pause = 5;

    /// <summary>Sends a heartbeat if the last one was a few seconds ago. Call this again and again while the player waits.</summary>
    public static void awaitNews(this DataEngine i)
    {
        if (i.d.timer >= Pause) i.tellSoon();
    }
}
