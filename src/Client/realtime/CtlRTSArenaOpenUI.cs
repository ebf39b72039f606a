using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>The tile that opens the list of battle maps. It can't be pressed until the server has sent the list.</summary>
public class CtlRTSArenaOpenUI : LockedTile
{
    /// <summary>The screen that the tile opens.</summary>
    public SceneObject targetUI;

    [Scene] public SceneObject arenaCover;
    [Scene("downloadHint")] public Text downloadHintText;

    protected override string neededLevel => "arenaUnlockPalaceLv";

    public override void updateUI()
    {
        base.updateUI();
        downloadHintText.Value = i.lng.getText("DownloadingData");
        arenaCover.Active = unlocked && !i.initRTSDataReceieved;
        if (unlocked) Object.Allow(i.initRTSDataReceieved);
    }

    protected override void open()
    {
        if (i.initRTSDataReceieved) u.setPopupUI(targetUI, "");
    }
}
