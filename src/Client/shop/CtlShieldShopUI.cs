using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>Sells shields for time sand. After a purchase, the next shield can be bought only after a pause.</summary>
public class CtlShieldShopUI : GameBehaviour
{
    [Scene] public SceneObject shieldCoverUI, vipShield;
    [Scene("shieldCountdown")] public Text shieldCountdownText;

    /// <summary>How many hours the chosen shield lasts, masked by <see cref="XSONObject.Encode(long)"/>.</summary>
    public long xHours;

    private long second = -1;

    public override void OnEnabled()
    {
        vipShield.Active = i.getVIPShieldHour() > 0;
        second = -1;
        OnFrame();
    }

    public override void OnFrame()
    {
        var left = i.getShieldAvaiableCountdown();
        shieldCoverUI.Active = left > 0;
        if (left / 1000 == second) return;
        second = left / 1000;
        u.showCountdown(shieldCountdownText, left, u.getShieldAvaiableCountdown());
    }

    public virtual void openConfirmUI() => u.ctlConfirmUI.ask(i.lng.getText("ShieldConfirm1") + "\n" + i.lng.getText("ShieldConfirm2"), onConfirm);

    public virtual void onConfirm()
    {
        if (!new ShieldTerms(i, XSONObject.Decode(xHours)).met) return;
        i.addShieldTime(xHours);
        i.syncLocalDB();
        second = -1;
    }
}
