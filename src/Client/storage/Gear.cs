using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>A job on a thread of its own. The code that waits for its result checks <see cref="gearUp"/> once a frame.</summary>
public class Gear
{
    private static int atWork;

    private volatile bool finished;

    public Gear(string mode, Action func) => (this.mode, this.func) = (mode, func);
    public Gear(string mode, Action<object> funcX, object obj) => (this.mode, this.funcX, this.obj) = (mode, funcX, obj);
    public Gear(string mode, BSONObject bson) => (this.mode, this.bson) = (mode, bson);
    public Gear(string mode, XSONObject xson) => (this.mode, this.xson) = (mode, xson);

    /// <summary>True when no job is running in this process.</summary>
    public static bool allDone => Volatile.Read(ref atWork) == 0;

    /// <summary>True when the work has ended, successfully or with an exception. Its result can then be read.</summary>
    public bool gearUp => finished;

    /// <summary>"method", "toXSON" or "toBSON".</summary>
    public string mode { get; }
    public BSONObject bson { get; private set; }
    public XSONObject xson { get; private set; }
    public Action func { get; }
    public Action<object> funcX { get; }
    public object obj { get; }
    public Thread thread { get; private set; }

    public virtual void run()
    {
        Action work = mode switch
        {
            "method" when funcX != null => () => funcX(obj),
            "method" => func,
            "toXSON" => toXSON,
            "toBSON" => () => bson = xson.ToBSONObject(),
            _ => null,
        };
        if (work == null) return;
        Interlocked.Increment(ref atWork);
        thread = new Thread(() => finish(work)) { IsBackground = true };
        // Starting a thread can take milliseconds, and no frame should wait for it.
        ThreadPool.UnsafeQueueUserWorkItem(made => made.Start(), thread, preferLocal: false);
    }

    private void toXSON()
    {
        xDebug.Log("gear thread toXSON called !");
        xson = bson.ToXSONObject();
    }

    private void finish(Action work)
    {
        try
        {
            work();
        }
        catch (Exception exception)
        {
            Log.Error("ExceptionHandler " + exception);
        }
        finished = true;
        Interlocked.Decrement(ref atWork);
    }
}
