using System.Collections;
using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>Tools for examining routines, threads and the log by hand. The game itself never calls them.</summary>
public partial class DataEngine
{
    public virtual void operationX()
    {
        for (var index = 0; index < 90; index++) Log.Info(" index " + index);
    }

    public virtual void bsonTest()
    {
    }

    public virtual IEnumerator yieldInUpdate()
    {
        if (allowDebug) xDebug.Log("yieldInUpdate 0 called");
        if (allowDebug) xDebug.Log("yieldInUpdate 1 called");
        yield return null;
        if (allowDebug) xDebug.Log("yieldInUpdate 2 called");
        if (allowDebug) xDebug.Log("yieldInUpdate 1 called");
    }

    /// <summary>Run this on a thread of its own: it never returns.</summary>
    public virtual void test()
    {
        for (; ; Thread.Sleep(1))
            if (allowDebug) xDebug.Log("testing thread");
    }
}
