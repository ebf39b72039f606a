using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>
/// A column of short messages that say what the player has received. Each message disappears by itself, and the column disappears when it has
/// been empty for a while.
/// </summary>
public class ToastMsgFast : GameBehaviour
{
    private const float LongestIdle = 0.7f;

    /// <summary>The most messages that fit into the column. When it is full, the oldest one makes way for the next.</summary>
    private const int Most = 8;

    /// <summary>Holds the messages.</summary>
    [Scene("fastToasts")] public SceneObject obj;

    /// <summary>A reward that the next message should show as a card. Null if the message is a line of text.</summary>
    public XSONObject thing;

    private int things;

    /// <summary>Seconds for which the column has been empty since it was shown.</summary>
    public float idleTime;

    public override void OnEnabled() => idleTime = 0;

    /// <summary>Does nothing: what the column needs is set when the scene is built.</summary>
    public virtual void initVars() { }

    public virtual void toast(string msg)
    {
        if (obj.Children.Count >= Most) obj.Children[0].Destroy();
        var element = Stage.Templates.Instantiate(thing is null ? "Objects/FastToastItem" : "Objects/ChestThing", obj).Get<ToastMsgFastElement>();
        element.content = msg;
        element.OnEnabled();
        if (element is CtlChestThing card) card.Show(thing, things++);
        thing = null;
    }

    public override void OnFrame()
    {
        if (obj.Children.Count > 0) return;
        idleTime += Stage.Clock.TrueStep;
        if (idleTime >= LongestIdle) Object.Active = false;
    }
}

/// <summary>One of the short messages.</summary>
public class ToastMsgFastElement : GameBehaviour
{
    protected const float ShownSeconds = 1.5f, FadeSeconds = 0.5f;

    [Scene("toaster")] public Graphic toasterImageComponent;
    [Scene("toasterText")] public Text toasterTextComponent;

    public string content = "";
    public float toastCountdown, transitionCountdown;

    public override void OnEnabled()
    {
        toastCountdown = u.fps * ShownSeconds;
        transitionCountdown = u.fps * FadeSeconds;
        toasterTextComponent.Value = content;
    }

    public override void OnFrame()
    {
        if (--toastCountdown > 1) return;
        toasterImageComponent.Alpha -= 1 / u.fps;
        toasterTextComponent.Alpha -= 1 / u.fps;
        if (--transitionCountdown <= 1) endToast();
    }

    public virtual void endToast() => Object.Destroy();
}
