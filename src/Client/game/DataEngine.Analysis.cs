using System.Collections.Concurrent;
using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>
/// Keeps an analytics log of how the game is played. The log stays in memory and never leaves the device. Events wait in a queue, and one is
/// logged per frame.
/// </summary>
public partial class DataEngine
{
    public readonly ConcurrentQueue<BSONObject> analysisQueue = new();

    public bool analysisInited;

    public AnalysisManager analysisManager { get => field ??= Object?.Get<AnalysisManager>(); set; }

    /// <summary>Starts the analytics log for the player, unless it is already running. After a failure, the next call tries again.</summary>
    public virtual void initAnalysis()
    {
        if (analysisInited) return;
        try
        {
            var registered = getDateKey(player["createTime"].GetNumber());
            analysisManager.initAmp(d.db["gameSettings"]["amplitudeKey"].str, d.uuid, preferLng, clientLng, registered);
            analysisManager.logAmpEvent("INIT2", "", "", 0);
            analysisInited = true;
        }
        catch (Exception exception)
        {
            Log.Error("The analytics log can't be started", exception);
        }
    }

    public virtual void stopAnalysis()
    {
    }

    /// <summary>Can be called from any thread, even before the log has been started.</summary>
    public virtual void analysisEvent(string eventCategory, string eventAction, string eventLabel, long value) =>
        queueAnalysis(filled(eventCategory), filled(eventAction), filled(eventLabel), value);

    public virtual void analysisException(string exceptionDescription, bool isFatal) =>
        queueAnalysis("EXCEPTION", exceptionDescription, "0", isFatal ? 1 : 0);

    public virtual void analysisEventMain(BSONObject item)
    {
        var (category, action, label) = (item["eventCategory"].str, item["eventAction"].str, item["eventLabel"].str);
        var value = item["value"].n;
        analysisManager.logAmpEvent(category, action, label, value);
        xDebug.Log($"analysisEventMain {category} {action} {label} {value}");
    }

    /// <summary>Called once per frame. The event leaves the queue before it is logged, so that a failure doesn't hold up the others.</summary>
    private void sendAnalysis()
    {
        if (!analysisQueue.TryDequeue(out var item)) return;
        try
        {
            analysisEventMain(item);
        }
        catch (Exception exception)
        {
            Log.Error("An event is missing from the analytics log", exception);
        }
    }

    private void queueAnalysis(string category, string action, string label, long value)
    {
        var item = Row.Of(("eventCategory", category), ("eventAction", action), ("eventLabel", label), ("value", value));
        analysisQueue.Enqueue(item);
        xDebug.Log($"{item}");
    }

    private static string filled(string text) => string.IsNullOrEmpty(text) ? "0" : text;
}
