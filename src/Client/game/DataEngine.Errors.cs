using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>How failures are reported: in the log, to the player, and in the analytics log.</summary>
public partial class DataEngine
{
    /// <summary>Writes to the log even when debug lines are turned off, because a caught exception leaves no other trace.</summary>
    public virtual void ExceptionHandler(Exception exception) =>
        Log.Error($"ExceptionHandler {exception} StackTrace {Environment.StackTrace}");

    /// <summary>
    /// Runs the given work. An exception that it throws is only logged. Each call allocates
    /// memory, so work that runs every second should catch its own exceptions.
    /// </summary>
    internal void guard(Action work)
    {
        try
        {
            work();
        }
        catch (Exception exception)
        {
            ExceptionHandler(exception);
        }
    }

    /// <summary>Stops the link. The player sees the message, and can only quit the game.</summary>
    public virtual void exitProcess(string message)
    {
        r.maintenanceMsg = message;
        r.globalStatus = false;
    }

    public virtual void showErrorInfo(XSONObject result) => showErrorInfo(result.ToBSONObject());

    /// <summary>Shows the player why the server refused a request. Does nothing if the reply reports no failure. Callable from any thread.</summary>
    public virtual void showErrorInfo(BSONObject result)
    {
        if (allowDebug) xDebug.Log($"error info: {result.ToLogString()}");
        if (result["request"]?.str != "failed") return;

        var known = result.HasField("failReason");
        var reason = known ? result["failReason"].str : "unknownError";
        analysisEvent(known ? "KnownError" : "UnknownError", "", reason, 1);
        if (reason == "multiLogin") exitProcess(lng.getText(reason));
        else u.toast(lng.getText(isExplained(reason) ? reason : "unknownError"), "red");
    }

    /// <summary>
    /// Tells the player that the server refused something that looked possible on this device. The device must have missed the
    /// latest changes, so the next heartbeat is sent soon to fetch them. Callable from any thread.
    /// </summary>
    internal void showTooLate(BSONObject result)
    {
        if (result["failReason"]?.str == "verificationFailed") u.toast(lng.getText("DeedTooLate"), "red");
        else showErrorInfo(result);
        Stage.Post(tellSoon);
    }

    /// <param name="otherwise">The key of the text to show if the reply gives no reason.</param>
    internal void showErrorInfo(BSONObject result, string otherwise)
    {
        if (result.HasField("failReason")) showErrorInfo(result);
        else u.toast(lng.getText(otherwise), "red");
    }

    private static bool isExplained(string reason) =>
        reason is "usernameTaken" or "serviceUnavailable" or "authenticationFailed" or "verificationFailed" or "alreadyBind";
}
