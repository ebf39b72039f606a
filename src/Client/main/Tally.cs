using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>
/// Makes a number on the main display count up when a large amount comes in at once. The text has the whole amount from the start. Only the
/// drawn number counts up, and it waits until the goods that fly to it have arrived.
/// </summary>
public class Tally : GameBehaviour
{
    /// <summary>The smallest amount that is counted up. It is more than a building earns at once.</summary>
    private const long Notable = 1000;

    private const float CountSeconds = 0.8f;

    /// <summary>The picture next to the number. It jumps when a large amount comes in.</summary>
    public Animator sign;

    private long amount = -1;
    private double drawn, pace;
    private float wait;

    /// <summary>Sets the current amount. Returns whether the text must change.</summary>
    public bool Follow(long now)
    {
        if (amount == now) return false;
        var first = amount < 0;
        var counts = !first && (wait > 0 || drawn < amount || now - amount >= Notable);
        if (!counts || now <= drawn) drawn = now;
        else if (wait <= 0 && drawn >= amount) Jump();
        amount = now;
        pace = (amount - drawn) / CountSeconds;
        Draw();
        return true;
    }

    /// <summary>Whether the counter already has this amount, and no goods are flying to it.</summary>
    public bool Knows(long now) => wait <= 0 && amount == now;

    /// <summary>Delays counting by a number of seconds, until the goods have arrived.</summary>
    public void Await(float seconds) => wait = seconds;

    public void Jump() => sign.Play("Gained");

    public override void OnDisplayFrame(float seconds)
    {
        if (wait > 0) wait -= seconds;
        if (wait > 0 || drawn >= amount) return;
        drawn = Math.Min(amount, drawn + pace * seconds);
        Draw();
    }

    private void Draw() => Get<Text>().Instead = drawn < amount ? u.getNumberText((long)drawn) : null;
}
