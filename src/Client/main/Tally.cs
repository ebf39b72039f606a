using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>
/// Makes a number of the main display count up when much comes in at once. Its text has the whole amount from the start; only what is drawn
/// follows, and waits for goods that are still flying there.
/// </summary>
public class Tally : GameBehaviour
{
    /// <summary>More than a building brings in at once.</summary>
    private const long Notable = 1000;

    private const float CountSeconds = 0.8f;

    /// <summary>The picture next to the number, which jumps for joy.</summary>
    public Animator sign;

    private long amount = -1;
    private double drawn, pace;
    private float wait;

    /// <summary>Takes the amount as it is now; true when the text must change.</summary>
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

    /// <summary>Nothing has come in since the last look, and nothing is on its way.</summary>
    public bool Knows(long now) => wait <= 0 && amount == now;

    /// <summary>What comes in now is counted only after a number of seconds.</summary>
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
