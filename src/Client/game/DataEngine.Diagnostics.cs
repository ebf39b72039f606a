using System.Collections;
using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>For whoever looks into routines, threads and the log by hand; the game calls none of it.</summary>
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

    /// <summary>A thread's body: it runs for as long as its thread does.</summary>
    public virtual void test()
    {
        for (;; Thread.Sleep(1))
            if (allowDebug) xDebug.Log("testing thread");
    }
}
