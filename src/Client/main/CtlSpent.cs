using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>Shows how much of a resource the player has just paid, below the number that says how much he has.</summary>
public class CtlSpent : GameBehaviour
{
    public string resource;

    [Scene] public Text spent;

    private long held;

    /// <summary>Forgets how much the player had, so that what he paid while this object was hidden isn't shown later.</summary>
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
