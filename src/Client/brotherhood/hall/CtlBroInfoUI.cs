using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>The screen with all pages about the player's brotherhood. A new member has to wait until the brotherhood's record has arrived.</summary>
public class CtlBroInfoUI : BrotherhoodView
{
    [Scene] public CtlMutexElement hallTab;
    [Scene] public SceneObject pages, broWaiting;

    public override void OnEnabled()
    {
        hallTab.OnPointerDown(null);
        base.OnEnabled();
    }

    public override void updateUI()
    {
        broWaiting.Active = i.brotherhood is null;
        pages.Active = !broWaiting.Active;
    }
}
