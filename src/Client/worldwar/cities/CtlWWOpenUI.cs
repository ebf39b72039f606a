using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>The tile that opens the world war. It is covered until the world's cities have been received.</summary>
public class CtlWWOpenUI : LockedTile
{
    public SceneObject targetUI;

    [Scene] public SceneObject wwCover;

    protected override string neededLevel => "wwUnlockPalaceLv";

    public override void updateUI()
    {
        base.updateUI();
        if (!unlocked) return;
        wwCover.Active = !i.initCitiesDataReceieved;
        Object.Allow(i.initCitiesDataReceieved);
    }

    protected override void open() => u.setPopupUI(targetUI, "");
}
