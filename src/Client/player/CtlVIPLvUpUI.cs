using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>A new VIP level, with all that it brings.</summary>
public class CtlVIPLvUpUI : GameBehaviour
{
    [Scene] public VIPBonuses bonuses;

    public override void OnEnabled()
    {
        bonuses.Show(i.getVIPLevel());
        Stage.Sound.PlayOnce("success");
    }
}
