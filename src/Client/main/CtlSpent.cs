using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>Shows below a counter what has just been paid from it.</summary>
public class CtlSpent : GameBehaviour
{
    public string resource;

    [Scene] public Text spent;

    private long held;

    /// <summary>Forgets the last amount. Whatever was paid while the counter was hidden has been shown elsewhere.</summary>
    public override void OnEnabled()
    {
        held = 0;
        spent.Object.Active = false;
    }

    public override void OnFrame()
    {
        if (!u.initFinished)
        {
            held = 0;
            return;
        }
        var now = i.held(resource);
        if (now < held)
        {
            spent.Value = "-" + u.getNumberText(held - now);
            spent.Object.Active = false;
            spent.Object.Active = true;
        }
        held = now;
    }
}
