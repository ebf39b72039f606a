using System.Numerics;
using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>A trail that runs around a box, clockwise from its upper left corner, to draw the eye to it.</summary>
public class AnimTrail : GameBehaviour
{
    /// <summary>The box that the trail runs around.</summary>
    public SceneObject parentObj;

    /// <summary>Seconds that one round takes.</summary>
    public float totalTime = 3;

    /// <summary>How close to the edges of the box the trail runs: 1 is on the edges, 0.5 is in the middle of the box.</summary>
    public float shrinkRatio = 1;

    /// <summary>Whether the trail runs only while the guide shows <see cref="targetNotice"/>.</summary>
    public bool isNoticeDriven;
    public string targetNotice;

    /// <summary>The side of the box that the trail has reached: 0 for the top, 1 for the right, 2 for the bottom, 3 for the left.</summary>
    public int direction;

    private bool Runs => !isNoticeDriven || u.noticeUI?.Get<CtlNoticeUI>()?.activeIndex == targetNotice;

    public override void OnEnabled()
    {
        if (!Runs) return;
        Get<Trail>().Lifetime = totalTime + 3;
        Object.AnchoredPosition = new Vector2(1, -1) * parentObj.Size * (1 - shrinkRatio);
        direction = 0;
    }

    public override void OnFrame()
    {
        if (!Runs) return;
        var (near, far) = (parentObj.Size * (1 - shrinkRatio), parentObj.Size * shrinkRatio);
        var step = 2 * (parentObj.Width + parentObj.Height) / (u.fps * totalTime);
        var at = Object.AnchoredPosition;
        if (direction == 0 && Reaches(ref at.X, step, far.X)) direction = 1;
        if (direction == 1 && Reaches(ref at.Y, -step, -far.Y)) direction = 2;
        if (direction == 2 && Reaches(ref at.X, -step, near.X)) direction = 3;
        if (direction == 3 && Reaches(ref at.Y, step, -near.Y)) direction = 0;
        Object.AnchoredPosition = at;
    }

    private static bool Reaches(ref float place, float step, float end)
    {
        place += step;
        if (step > 0 ? place < end : place > end) return false;
        place = end;
        return true;
    }
}
