namespace Quorvel.Client;

/// <summary>Measures how long the steps of longer work take, one after the other.</summary>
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
