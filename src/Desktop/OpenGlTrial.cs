using Quorvel.Engine;

namespace Quorvel.Desktop;

/// <summary>
/// Decides whether the game tries OpenGL. After a try that has failed, it does without OpenGL for some days, because even a failed try leaves OpenGL's
/// libraries in memory, and because a broken driver can end the program.
/// </summary>
public sealed class OpenGlTrial
{
    private const string PauseKey = "OpenGLRefusedUntil";

    /// <summary>The days without OpenGL if it has ended the program or is too slow.</summary>
    private const int LongPause = 30;

    /// <summary>How many frames a try lasts. The first one shows only the game's crest, and a driver may fail as soon as there is more to draw.</summary>
    private const int Frames = 300;

    private readonly FileStream running;
    private readonly TimeProvider clock;
    private readonly long ends;
    private int drawn;

    /// <param name="running">
    /// The file that this run has claimed. Its length is the number of tries in a row that ended the program. An end before the first frame counts twice, and two
    /// are too many. A later end may have had another reason, such as a power cut.
    /// </param>
    public OpenGlTrial(FileStream running, TimeProvider clock)
    {
        (this.running, this.clock, ends) = (running, clock, running.Length);
        if (ends < 2) return;
        Log.Info("The last run ended while it tried OpenGL");
        Pause(LongPause);
    }

    public bool IsDue => Today >= Preferences.GetNumber(PauseKey);

    private long Today => (clock.GetUtcNow() - DateTimeOffset.UnixEpoch).Days;

    public void Begin() => Write(ends + 2);

    /// <summary>Call this after each frame.</summary>
    public void NoteFrame()
    {
        drawn++;
        if (drawn == 1) Write(ends + 1);
        if (drawn == Frames) Succeed();
    }

    /// <summary>Ends the try. Call this when the player closes the game, too.</summary>
    public void Succeed() => Write(0);

    /// <summary>
    /// After an update of its driver, the graphics card is often missing until the computer has been restarted. So if OpenGL doesn't work at all, it is tried
    /// again tomorrow. Windows replaces a missing driver with a slow one, so there, OpenGL is tried again at the next start in any case.
    /// </summary>
    public void Fail(bool slow) => Pause(OperatingSystem.IsWindows() ? 0 : slow ? LongPause : 1);

    private void Pause(int days)
    {
        Preferences.Set(PauseKey, Today + days);
        Write(0);
    }

    /// <summary>If the disk was pulled out, the game goes on: the player may connect it again, and then his city can still be saved.</summary>
    private void Write(long length)
    {
        try
        {
            running.SetLength(length);
        }
        catch (Exception failure) when (failure is IOException or UnauthorizedAccessException)
        {
            Log.Error("The last try of OpenGL can't be noted", failure);
        }
    }
}
