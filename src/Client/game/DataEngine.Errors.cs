using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>How failures are reported: to the log, to the player, and to the game's makers.</summary>
public partial class DataEngine
{
    /// <summary>Goes into every player's log: what was caught leaves no other trace.</summary>
    public virtual void ExceptionHandler(Exception exception) =>
        Log.Error($"ExceptionHandler {exception} StackTrace {Environment.StackTrace}");

    /// <summary>A failure ends only this work. Each call leaves some garbage: what runs every second catches its failures itself.</summary>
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

    /// <summary>Stops the link. The player reads the message and can only leave.</summary>
    public virtual void exitProcess(string message)
    {
        r.maintenanceMsg = message;
        r.globalStatus = false;
    }

    public virtual void showErrorInfo(XSONObject result) => showErrorInfo(result.ToBSONObject());

    /// <summary>Shows why the server refused. A reply that reports no failure shows nothing. Callable from any thread.</summary>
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
    /// For deeds that this device allowed, going by what it knew: a heartbeat fetches at once the news for which
    /// the server refused them. Callable from any thread.
    /// </summary>
    internal void showTooLate(BSONObject result)
    {
        if (result["failReason"]?.str == "verificationFailed") u.toast(lng.getText("DeedTooLate"), "red");
        else showErrorInfo(result);
        Stage.Post(tellSoon);
    }

    /// <param name="otherwise">The text for a refusal that names no reason.</param>
    internal void showErrorInfo(BSONObject result, string otherwise)
    {
        if (result.HasField("failReason")) showErrorInfo(result);
        else u.toast(lng.getText(otherwise), "red");
    }

    private static bool isExplained(string reason) =>
        reason is "usernameTaken" or "serviceUnavailable" or "authenticationFailed" or "verificationFailed" or "alreadyBind";
}
