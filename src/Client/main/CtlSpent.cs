using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>Shows below a counter what has just been paid from it.</summary>
public class CtlSpent : GameBehaviour
{
    public string resource;

    [Scene] public Text spent;

    private long held;

    public override void OnFrame()
    {
        if (!u.initFinished)
        {
            held = 0;
            return;
        }
        var now = i.d.db.Long("playerInfo", resource, "curPoints");
        if (now < held)
        {
            spent.Value = "-" + u.getNumberText(held - now);
            spent.Object.Active = false;
            spent.Object.Active = true;
        }
        held = now;
    }
}
