namespace Quorvel.Client;

/// <summary>Measures how long each step of a long task takes, and writes it to the log.</summary>
public partial class DataEngine
{
    public long timeTrace1;
    public long timeTrace2;

    public virtual void startTimeTrace() => timeTrace1 = clock.GetLocalNow().Ticks;

    public virtual void timeTrace(string msg)
    {
        timeTrace2 = clock.GetLocalNow().Ticks;
        if (allowDebug) xDebug.Log("TIMETRACE -------- " + msg + " 用时 " + Round.ToLong((timeTrace2 - timeTrace1) / 10000f) + " milli sec");
        timeTrace1 = timeTrace2;
    }
}
