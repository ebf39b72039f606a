using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>The player's brotherhood. It opens with the hall. A new member waits a moment until the brotherhood's record has arrived.</summary>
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
