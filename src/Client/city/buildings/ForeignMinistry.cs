using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>The city's door to its brotherhood.</summary>
public partial class ForeignMinistry : Building
{
    /// <summary>The mark on the building for news from the brotherhood.</summary>
    public SceneObject noticeObj;

    protected override bool countsHighest => false;

    public override void OnStarted()
    {
        u.ctlNoticeSystem.broNoticeObj = noticeObj = Stage.Templates.Instantiate("WaitingMark", Object);
        // The mark is next to the ridge of the roof. The upper edge of the picture would be too high, because the picture is taller than the house.
        noticeObj.PlaceBox(Object.Width * 0.66f, Object.Height * 0.26f, noticeObj.Width, noticeObj.Height, Anchor.TopLeft);
        noticeObj.Active = false;
    }
}
