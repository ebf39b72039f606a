using System.Numerics;
using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>
/// Where the game's messages stand. Over the open city they lie high, so that stars and signs stay free. Windows have their titles and tabs there, the battle
/// map its clock and standings, and the guide may have words.
/// </summary>
public class ToastPlace : GameBehaviour
{
    private const float High = 56, OverButtons = 84;

    /// <summary>What lay open when it was found.</summary>
    private SceneObject window;
    private bool onMap;

    /// <summary>What the player reads or chooses from: a window, or on the battle map a place's menu, too. Null in the city.</summary>
    public SceneObject opened => u.activePopupUI ?? (u.RTSUI.Active ? u.rtsMap.opened : null);

    /// <summary>The guide says something there, and may wait for an answer.</summary>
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

    /// <summary>A title that would look out below the message by half its letters couldn't be read: it is covered whole.</summary>
    private float overTitle(float top)
    {
        if (window?.GetInChildren<Text>() is not { Style: "title" } title) return top;
        var middle = title.Object.ScreenPoint().Y;
        return middle + title.Look.Size / 2 > top - Object.Height / 2 ? Math.Min(top, middle) : top;
    }

    /// <summary>While a message stands there, in each frame. Whoever opens a window wants to read it: no sign stays in its middle, no message on its title.</summary>
    public void Follow()
    {
        if (opened == window && onMap == u.RTSUI.Active && !isInWords) return;
        if (opened != window && opened is not null) u.ctlMoment.Object.Active = false;
        Find();
    }
}
