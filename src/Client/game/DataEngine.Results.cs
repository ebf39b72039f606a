namespace Quorvel.Client;

/// <summary>Hands the servers' results to the operations that they name.</summary>
public partial class DataEngine
{
    private readonly ResultLine<BSONObject> results = new("nonBlocking");
    private readonly ResultLine<ResponseData> binaryResults = new("nonBlockingBinary");
    private readonly ResultLine<BSONObject> rtsResults = new("rtsNonBlocking");

    /// <summary>
    /// The work on this result is done and the next may come. Every operation that takes a result ends with this call, at once or
    /// from work it has started; for a result that was given up meanwhile it does nothing.
    /// </summary>
    public virtual void finishNonBlocking(BSONObject result)
    {
        results.Finish(result);
        rtsResults.Finish(result);
    }

    public virtual void finishNonBlocking(ResponseData response) => binaryResults.Finish(response);

    public virtual void checkNonblockingResults()
    {
        if (results.Step(r.nonBlockingResults, Stage.Clock.FixedStep) is { } result) nonblockingDataCallback(result["cmd"]?.str, result);
    }

    public virtual void checkNonblockingBinaryResult()
    {
        if (binaryResults.Step(r.nonBlockingBinaryResults, Stage.Clock.FixedStep) is { } response) nonblockingDataCallback(response.naked["cmd"]?.str, response);
    }

    public virtual void checkRTSNonblockingResults()
    {
        if (rtsResults.Step(rtsX.nonBlockingResults, Stage.Clock.FixedStep) is { } result) rtsNonblockingDataCallback("rts" + result["ServiceName"]?.str + "Callback", result);
    }

    public virtual void nonblockingDataCallback(string name, BSONObject result) => CallbackFunc(this, name, result);

    public virtual void nonblockingDataCallback(string name, ResponseData response) => CallbackFunc(this, name, response);

    public virtual void rtsNonblockingDataCallback(string name, BSONObject result) => CallbackFunc(this, name, result);

    public virtual void rtsNonblockingDataCallback(string name, ResponseData response) => CallbackFunc(this, name, response);

    public virtual void CallbackFunc(object target, string name, BSONObject result) => Call(target, name, result);

    public virtual void CallbackFunc(object target, string name, ResponseData response) => Call(target, name, response);

    public virtual BSONObject cloneBSONObject(BSONObject tree) => tree?.deepClone() ?? BSONObject.obj;

    /// <summary>The server did what it was asked for.</summary>
    internal static bool succeeded(BSONObject reply) => reply["request"]?.str == "success";

    /// <summary>A failing operation leaves its result to the time limit: work it has started may still be under way.</summary>
    private void Call<T>(object target, string name, T result)
    {
        if (allowDebug) xDebug.Log("nonBlocking 新请求 " + name);
        try
        {
            NamedOperation.Find<Action<T>>(target, name ?? "")?.Invoke(result);
        }
        catch (Exception exception)
        {
            ExceptionHandler(exception);
        }
    }
}
