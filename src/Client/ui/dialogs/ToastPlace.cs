using System.Numerics;
using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>
/// Where the game's messages stand. Over the open city they are high up, which keeps stars and signs free. But there windows have their
/// titles and tabs, the battle map has its clock and standings, and the guide may be speaking.
/// </summary>
public class ToastPlace : GameBehaviour
{
    private const float High = 56, OverButtons = 84;

    /// <summary>The window that was open when the message got its place.</summary>
    private SceneObject window;
    private bool onMap;

    /// <summary>What the player reads or chooses from: a window, or on the battle map a place's menu, too. Null in the city.</summary>
    public SceneObject opened => u.activePopupUI ?? (u.RTSUI.Active ? u.rtsMap.opened : null);

    /// <summary>The guide is saying something at this place, and may wait for an answer.</summary>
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

    /// <summary>A title of which only the lower half showed below the message couldn't be read, so the message covers all of it.</summary>
    private float overTitle(float top)
    {
        if (window?.GetInChildren<Text>() is not { Style: "title" } title) return top;
        var middle = title.Object.ScreenPoint().Y;
        return middle + title.Look.Size / 2 > top - Object.Height / 2 ? Math.Min(top, middle) : top;
    }

    /// <summary>
    /// Call this in each frame while a message is shown. Whoever opens a window wants to read it: no sign stays in its middle,
    /// and no message on its title.
    /// </summary>
    public void Follow()
    {
        if (opened == window && onMap == u.RTSUI.Active && !isInWords) return;
        if (opened != window && opened is not null) u.ctlMoment.Object.Active = false;
        Find();
    }
}
