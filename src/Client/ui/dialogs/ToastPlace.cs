using System.Numerics;
using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>
/// Finds the place for the game's messages. In the city they are right below the top bar. They move elsewhere if they would cover the title and
/// tabs of a window, the clock and standings of the battle map, or words of the guide.
/// </summary>
public class ToastPlace : GameBehaviour
{
    private const float High = 56, OverButtons = 84;

    [Scene] public SceneObject popups;

    /// <summary>What was open when the message got its place.</summary>
    private SceneObject window;
    private bool onMap;

    /// <summary>
    /// What the player is reading or choosing from: the start screen, a window, a question, or the menu of a place on the battle map. Null if nothing is open.
    /// </summary>
    public SceneObject opened => u.startUI.Active ? u.startUI : u.activePopupUI ?? question ?? (u.RTSUI.Active ? u.rtsMap.opened : null);

    private SceneObject question => Stage.Keyboard.TopDialog?.Object is { } top && top.IsBelow(popups) ? top : null;

    /// <summary>Whether the message would cover words of the guide, who may be waiting for an answer.</summary>
    private bool isInWords => u.ctlNoticeUI.activeUI is { } notice && notice.hides(Object);

    public void Find()
    {
        (window, onMap) = (opened, u.RTSUI.Active);
        var (view, half) = (Stage.View, Object.Height / 2);
        var (low, high, top) = (half, view.Height - High - half, view.Height - half);
        stand(high);
        var below = Stage.At(Object.ScreenPoint(), except: Object);
        var inCity = below is not null
            && (below.IsBelow(u.mainUI) || below.IsBelow(u.chatToaster) || below.IsBelow(u.bcToaster) || below.GetInParents<Layer>() is { Camera: not null });
        foreach (var height in (ReadOnlySpan<float>)(onMap ? [low + 12, top] : inCity ? [high, low + OverButtons, top] : [low, overTitle(top)]))
        {
            stand(height);
            if (!isInWords) return;
        }

        void stand(float height) => Object.Position = new Vector3(view.Width / 2, height, 0);
    }

    /// <summary>
    /// The height for a message that has to go to the top of a window, because the guide's words are at the bottom. Where the message would cover
    /// only a part of the window's title, it moves down and covers the whole title, which looks tidier.
    /// </summary>
    private float overTitle(float top)
    {
        if (window?.GetInChildren<Text>() is not { Style: "title" } title) return top;
        var middle = title.Object.ScreenPoint().Y;
        return middle + title.Look.Size / 2 > top - Object.Height / 2 ? Math.Min(top, middle) : top;
    }

    /// <summary>
    /// Call this in each frame while a message is shown. A player who opens a window wants to read it, so the large sign that celebrates a
    /// great moment disappears, and the message moves off the window's title.
    /// </summary>
    public void Follow()
    {
        if (opened == window && onMap == u.RTSUI.Active && !isInWords) return;
        if (opened != window && opened is not null) u.ctlMoment.Object.Active = false;
        Find();
    }
}
