using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>Short messages that disappear by themselves. Any thread may ask for one.</summary>
public partial class UIEngine
{
    [Scene("Root")] public ToastMsg toastMsg;
    [Scene("fastToastUI")] public ToastMsgFast toastMsgFast;

    [Scene("moment")] public CtlMoment ctlMoment;

    /// <summary>Announces something great: below the message, a picture appears in a burst of light.</summary>
    public virtual void celebrate(string msg, string sign, string sound) => Stage.Post(() => toastMsg.celebrate(msg, "green", sign, sound, null));

    /// <param name="msg">The message; an empty one isn't shown.</param>
    /// <param name="color">"red" for a failure, "green" for a success, otherwise "normal".</param>
    public virtual void toast(string msg, string color) => Stage.Post(() => toastMsg.toast(msg, color));

    public virtual void toast(string msg, string color, string sound) => Stage.Post(() => toastMsg.toast(msg, color, sound));

    /// <param name="msg">The message.</param>
    /// <param name="color">"red", "green" or "normal".</param>
    /// <param name="delay">Tenths of a second until the message is shown.</param>
    public virtual void toast(string msg, string color, int delay) => Stage.Post(() => toastMsg.toast(msg, color, delay));

    /// <summary>Shows what a player has typed.</summary>
    public virtual void quote(string name, string words) => Stage.Post(() => toastMsg.quote($"{name}: {words}"));
}
