using System.Collections.Concurrent;

namespace Quorvel.Client;

/// <summary>Hands each result from the servers to the operation that the result names.</summary>
public partial class DataEngine
{
    private readonly ResultLine<BSONObject> results = new("nonBlocking");
    private readonly ResultLine<ResponseData> binaryResults = new("nonBlockingBinary");
    private readonly ResultLine<BSONObject> rtsResults = new("rtsNonBlocking");

    // For each ResultLine, the state of the result that it is handling now.
    public bool nonBlockingRunning => results.Running;
    public bool nonBlockingFinished { get => results.Finished; set => results.Finished = value; }
    public float nonBlockingTimer { get => results.Seconds; set => results.Seconds = value; }
    public bool nonBlockingBinaryRunning => binaryResults.Running;
    public bool nonBlockingBinaryFinished { get => binaryResults.Finished; set => binaryResults.Finished = value; }
    public bool rtsNonBlockingRunning => rtsResults.Running;
    public bool rtsNonBlockingFinished { get => rtsResults.Finished; set => rtsResults.Finished = value; }
    public float rtsNonBlockingTimer { get => rtsResults.Seconds; set => rtsResults.Seconds = value; }

    /// <summary>
    /// Called by an operation that continues its work after it has returned, over several frames or on another thread. The next result waits until
    /// the operation calls <see cref="finishNonBlocking(BSONObject)"/>, which it must do even after a failure.
    /// </summary>
    public virtual void holdNonBlocking(BSONObject result)
    {
        results.Hold(result);
        rtsResults.Hold(result);
    }

    public virtual void holdNonBlocking(ResponseData response) => binaryResults.Hold(response);

    /// <summary>
    /// Ends the work on this result, so that the next result may follow. Only an operation that called <see cref="holdNonBlocking(BSONObject)"/>
    /// needs to call this. Does nothing for a result that was given up meanwhile.
    /// </summary>
    public virtual void finishNonBlocking(BSONObject result)
    {
        results.Finish(result);
        rtsResults.Finish(result);
    }

    public virtual void finishNonBlocking(ResponseData response) => binaryResults.Finish(response);

    public virtual void checkNonblockingResults() =>
        step(results, r.nonBlockingResults, static (game, result) =>
        {
            if (result["failReason"]?.str == "multiLogin") game.showErrorInfo(result);
            if (game.endOrder(result)) game.nonblockingDataCallback(result["cmd"]?.str, result);
        });

    public virtual void checkNonblockingBinaryResult() =>
        step(binaryResults, r.nonBlockingBinaryResults, static (game, response) => game.nonblockingDataCallback(response.naked["cmd"]?.str, response));

    public virtual void checkRTSNonblockingResults() =>
        step(rtsResults, rtsX.nonBlockingResults, static (game, result) =>
        {
            var service = result["ServiceName"]?.str;
            if (game.allowDebug) xDebug.Log("rtsNonBlocking 新回复 ServiceName " + service);
            game.rtsNonblockingDataCallback("rts" + service + "Callback", result);
        });

    public virtual void nonblockingDataCallback(string name, BSONObject result) => CallbackFunc(this, name, result);

    public virtual void nonblockingDataCallback(string name, ResponseData response) => CallbackFunc(this, name, response);

    public virtual void rtsNonblockingDataCallback(string name, BSONObject result) => CallbackFunc(this, name, result);

    public virtual void rtsNonblockingDataCallback(string name, ResponseData response) => CallbackFunc(this, name, response);

    public virtual void CallbackFunc(object target, string name, BSONObject result) => call(target, name, result);

    public virtual void CallbackFunc(object target, string name, ResponseData response) => call(target, name, response);

    public virtual BSONObject cloneBSONObject(BSONObject tree) => tree?.deepClone() ?? BSONObject.obj;

    /// <summary>Whether the server did what it was asked to do.</summary>
    internal static bool succeeded(BSONObject reply) => reply["request"]?.str == "success";

    /// <summary>Hands over the next result if the previous one is finished. If an operation fails, its result is finished at once.</summary>
    private void step<T>(ResultLine<T> line, ConcurrentQueue<T> queue, Action<DataEngine, T> handOver) where T : class
    {
        if (line.Step(queue, Stage.Clock.FixedStep) is not { } result) return;
        try
        {
            handOver(this, result);
            line.Return(result);
        }
        catch (Exception exception)
        {
            ExceptionHandler(exception);
            line.Finish(result);
        }
    }

    private void call<T>(object target, string name, T result)
    {
        if (allowDebug) xDebug.Log("nonBlocking 新请求 " + name);
        if (NamedOperation.Find<Action<T>>(target, name ?? "") is { } operation) operation(result);
        else xDebug.LogError("nonBlocking 没有处理函数 " + name);
    }
}
