using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>Announces a new VIP level and all its bonuses.</summary>
public class CtlVIPLvUpUI : GameBehaviour
{
    [Scene] public VIPBonuses bonuses;

    public override void OnEnabled()
    {
        bonuses.Show(i.getVIPLevel());
        Stage.Sound.PlayOnce("success");
    }
}
