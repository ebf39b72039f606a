using System.Numerics;
using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>
/// Offers help during the game: short texts that cross a strip of the city. The player can switch off each kind, by its label, for good.
/// </summary>
public class HelpManager : TextTicker
{
    /// <summary>How far the strip moves: below an open window, so that it covers none of its buttons; and to the side of the lists of the world war.</summary>
    private static readonly Vector2 deeper = new(0, -87), beside = new(-184, 0);

    private SceneObject strip;
    private Vector2 moved;

    public override void init(SceneObject scene)
    {
        base.init(scene);
        useStrip(u.helpToaster, u.helpToasterContainer, u.helpToasterText);
        strip = u.helpToasterContainer.Parent;
    }

    public virtual void testToast() => toast("测试测试测试测试测试测试测试测试测试测试", "test", 2);

    /// <summary>Call this once a frame.</summary>
    public virtual void update()
    {
        updateTicker();
        if (isToasting) toaster.Active = !isCovered;
        var place = u.canShowButtons ? default : u.worldWarUI is not { ActiveInScene: true } ? deeper : i.lng.isArabic ? -beside : beside;
        if (!isToasting || place == moved) return;
        strip.AnchoredPosition += place - moved;
        moved = place;
    }

    /// <summary>A window is open over the world war, where the strip would cover a part of it: the text waits until it is closed.</summary>
    private bool isCovered => u.worldWarUI is { ActiveInScene: true } war && u.Stage.Keyboard.TopDialog?.Object != war;

    public override void toast(string msg, string label, int times)
    {
        if (!i.d.db["playerInfo"]["helpDisable"].HasField(label)) base.toast(msg, label, times);
    }

    public override void pushToast(BSONObject item)
    {
        lock (gate) toastQueue.Enqueue(item);
        xDebug.Log($"++++++ 帮助 toastQueue added msg: {item}");
    }

    /// <summary>Never again shows the kind of help that is on now. The text disappears at once.</summary>
    public virtual void disableHelp()
    {
        if (currentLabel == "") return;
        i.d.db["playerInfo"]["helpDisable"].SetField(currentLabel, true);
        textAutoPlay2.scrollTimeLeft = 0;
    }
}
