using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>The player's brotherhood. It opens with its hall; a new member waits a moment until its record has come.</summary>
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
