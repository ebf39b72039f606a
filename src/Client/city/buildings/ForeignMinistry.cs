using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>The city's door to its brotherhood.</summary>
public partial class ForeignMinistry : Building
{
    /// <summary>The mark of news from the brotherhood, on the building.</summary>
    public SceneObject noticeObj;

    protected override bool countsHighest => false;

    public override void OnStarted()
    {
        u.ctlNoticeSystem.broNoticeObj = noticeObj = Stage.Templates.Instantiate("WaitingMark", Object);
        noticeObj.Active = false;
    }
}
