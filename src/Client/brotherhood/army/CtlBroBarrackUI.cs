using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>The screen of the brotherhood's barracks, which has four pages.</summary>
public class CtlBroBarrackUI : BrotherhoodView
{
    public override void updateUI() { }
}

/// <summary>What the brotherhood can spend, shown next to a screen's title or tabs.</summary>
public class BroFunds : BrotherhoodView
{
    [Scene] public Text money, material, timeSand;

    public override void updateUI()
    {
        if (!hasNews) return;
        money.Value = u.getBrotherhoodMoneyNumber();
        material.Value = u.getBrotherhoodMaterialNumber();
        timeSand.Value = u.getBrotherhoodTimeSandNumber();
    }
}
