using System.Numerics;
using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>
/// Offers help during the game, in short texts that cross a strip of the screen. The label of a text says what kind of
/// help it is. The player can switch off each kind for good.
/// </summary>
public class HelpManager : TextTicker
{
    /// <summary>
    /// How far the strip moves while a window is open, so that it covers none of the window's buttons: usually down, but
    /// sideways on the screen of the world war.
    /// </summary>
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

    /// <summary>Whether a window is open over the screen of the world war. The strip is hidden then, because it would cover a part of that window.</summary>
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

    /// <summary>Switches off for good the kind of help that is on the screen. Its text disappears at once.</summary>
    public virtual void disableHelp()
    {
        if (currentLabel == "") return;
        i.d.db["playerInfo"]["helpDisable"].SetField(currentLabel, true);
        textAutoPlay2.scrollTimeLeft = 0;
    }
}
