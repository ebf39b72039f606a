/*
 * Shows text banners one at a time. Producers put banners in toastQueue through toast or
 * pushToast, and updateBanner, called repeatedly, starts the first one and moves on when its text
 * has finished scrolling. The shown banner stays at the head of the queue until nextToast or
 * endToast removes it. The queue and toastRecord are touched only under gate.
 */
using Quorvel.Engine;

namespace Quorvel.Client;

public partial class BroadcastManager
{
    /// <summary>Banners that wait, the shown one first: "msg", "label" and "repeatTimes".</summary>
    public Queue<BSONObject> toastQueue;

    public bool isToasting;
    public string currentToast = "";

    /// <summary>How often the present banner crosses the screen.</summary>
    public int repeatTimes = 2;

    public SceneObject toaster;
    public TextAutoPlay2 textAutoPlay2;
    public Text toasterTextComponent;

    /// <summary>Callable from any thread.</summary>
    public virtual void toast(string msg, string label, int times)
    {
        var banner = BSONObject.obj;
        banner.SetField("msg", msg);
        banner.SetField("label", label);
        banner.SetField("repeatTimes", times);
        pushToast(banner);
    }

    /// <summary>
    /// A label in toastRecord is refused even after its banner has left the queue, because
    /// dequeuing doesn't remove it there. Check and insertion share one lock, so two threads can't
    /// both queue the same label.
    /// </summary>
    public virtual void pushToast(BSONObject banner)
    {
        var label = banner["label"].str;
        lock (gate)
        {
            if (toastRecord.Contains(label))
            {
                xDebug.LogError("同一个label已经广播过了，跳过");
                return;
            }
            toastQueue.Enqueue(banner);
            toastRecord.Add(label);
        }
        if (xDebug.allowLog) xDebug.Log("++++++ 广播 toastQueue added msg: " + banner);
    }

    public virtual void startToast()
    {
        BSONObject banner;
        lock (gate) banner = toastQueue.Peek();
        currentToast = banner["msg"].str;
        repeatTimes = (int)banner["repeatTimes"].n;
        isToasting = true;
        toasterTextComponent.Value = currentToast;
        textAutoPlay2.scrollTimeLeft = repeatTimes;
        toaster.Active = true;
        textAutoPlay2.resetTextPosition();
    }

    /// <summary>
    /// Needs at least two banners: the shown one is removed, and startToast then peeks at the next,
    /// which throws on an empty queue.
    /// </summary>
    public virtual void nextToast()
    {
        lock (gate) toastQueue.Dequeue();
        startToast();
    }

    public virtual void endToast()
    {
        lock (gate) toastQueue.Dequeue();
        isToasting = false;
        currentToast = "";
        repeatTimes = 2;
        toasterTextComponent.Value = "";
        toaster.Active = false;
    }

    private void updateBanner()
    {
        int waiting;
        lock (gate) waiting = toastQueue.Count;
        if (!isToasting && waiting > 0) startToast();
        if (!isToasting) return;
        chatToaster.Active = false;
        if (!textAutoPlay2.scrollFinished) return;
        // The count includes the shown banner: 2 means that another one follows, 1 that this is
        // the last. A banner queued after the count was taken starts on a later call.
        if (waiting > 1) nextToast();
        else endToast();
    }
}
