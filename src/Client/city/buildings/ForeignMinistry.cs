using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>The building from which the player reaches his brotherhood.</summary>
public partial class ForeignMinistry : Building
{
    /// <summary>The mark that appears on the building when there is news from the brotherhood.</summary>
    public SceneObject noticeObj;

    protected override bool countsHighest => false;

    public override void OnStarted()
    {
        u.ctlNoticeSystem.broNoticeObj = noticeObj = Stage.Templates.Instantiate("WaitingMark", Object);
        // The mark belongs next to the ridge of the roof, which is well below the upper edge of the building's picture.
        noticeObj.PlaceBox(Object.Width * 0.66f, Object.Height * 0.26f, noticeObj.Width, noticeObj.Height, Anchor.TopLeft);
        noticeObj.Active = false;
    }
}
