using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>Trains the army of an expedition. It can be five times as large as an army that fills the camps.</summary>
public class CtlExpeditionTrainUI : CtlTrainUI
{
    internal override XSONObject units => i.d.db["playerInfo"]["expedition"]["units"];
    internal override long room => i.getExpeditionRoom();
    protected override string fullness => trainCostData.Text("totalPopulationCostStr");

    protected override void price() => i.getExpeditionTrainCost(trainData, trainCostData);
}

public class BtnDoExpeditionTrain : GameBehaviour, IPointerDown
{
    [Scene("trainUI")] public CtlExpeditionTrainUI ctlExpeditionTrainUI;

    public override void OnFrame() => Object.Allow(ctlExpeditionTrainUI.canTrain || ctlExpeditionTrainUI.isTooDear);

    public virtual void OnPointerDown(PointerEvent pointer)
    {
        if (!ctlExpeditionTrainUI.TakesOrder() || !i.expeditionTrain(ctlExpeditionTrainUI.trainCostData)) return;
        u.toast(i.lng.getText("TrainSuccess"), "green");
        u.ctlAudio?.selBarrack();
        // If the same soldiers stayed chosen, a second press would buy them again, or the screen would say that the player can't pay for them.
        ctlExpeditionTrainUI.resetSliders();
        ctlExpeditionTrainUI.updateUI();
    }
}
