using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>
/// Texts that cross a strip of the screen one after the other. Each may cross it several times. They can be queued
/// from any thread, but are shown by the main thread.
/// </summary>
public abstract class TextTicker
{
    private const int UsualTimes = 2;

    protected readonly Lock gate = new();

    public SceneObject root;
    public UIEngine u;
    public DataEngine i;

    /// <summary>
    /// The texts to show, each with "msg", "label" and "repeatTimes". While <see cref="isToasting"/> is true, the first one is the one on the screen.
    /// </summary>
    public Queue<BSONObject> toastQueue = [];

    public bool isToasting;
    public string currentToast = "", currentLabel = "";

    /// <summary>How many times the current text crosses the strip.</summary>
    public int repeatTimes = UsualTimes;

    public SceneObject toaster;
    public TextAutoPlay2 textAutoPlay2;
    public Text toasterTextComponent;

    public virtual void init(SceneObject scene)
    {
        root = scene;
        (i, u) = (root.Get<DataEngine>(), root.Get<UIEngine>());
    }

    public abstract void pushToast(BSONObject item);

    public virtual void toast(string msg, string label, int times) => pushToast(Row.Of(("msg", msg), ("label", label), ("repeatTimes", times)));

    public virtual void startToast()
    {
        BSONObject item;
        lock (gate) item = toastQueue.Peek();
        Show(item["msg"].str, item["label"].str, (int)item["repeatTimes"].n);
        textAutoPlay2.scrollTimeLeft = repeatTimes;
        textAutoPlay2.resetTextPosition();
    }

    public virtual void nextToast()
    {
        lock (gate) toastQueue.Dequeue();
        startToast();
    }

    public virtual void endToast()
    {
        lock (gate) toastQueue.Dequeue();
        Show("", "", UsualTimes, false);
    }

    /// <summary>Removes all texts at once, including the one on the screen.</summary>
    public virtual void emptyToast()
    {
        lock (gate) toastQueue.Clear();
        Show("", "", UsualTimes, false);
    }

    /// <summary>Call this once a frame.</summary>
    protected void updateTicker()
    {
        int waiting;
        lock (gate) waiting = toastQueue.Count;
        if (!isToasting && waiting > 0) startToast();
        if (!isToasting || !textAutoPlay2.scrollFinished) return;
        if (waiting > 1) nextToast();
        else endToast();
    }

    protected void useStrip(SceneObject strip, SceneObject container, SceneObject text) =>
        (toaster, textAutoPlay2, toasterTextComponent) = (strip, container.Get<TextAutoPlay2>(), text.Get<Text>());

    private void Show(string msg, string label, int times, bool shown = true)
    {
        (currentToast, currentLabel, repeatTimes) = (msg, label, times);
        toasterTextComponent.Value = msg;
        toaster.Active = isToasting = shown;
    }
}
