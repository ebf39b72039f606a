using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>Trains the soldiers that were ordered. They are ready at once.</summary>
public class BtnDoTrain : GameBehaviour, IPointerDown
{
    [Scene("trainUI")] public CtlTrainUI ctlTrainUI;

    public override void OnFrame() => Object.Allow(ctlTrainUI.canTrain || ctlTrainUI.isTooDear);

    public virtual void OnPointerDown(PointerEvent pointer)
    {
        if (!ctlTrainUI.TakesOrder()) return;
        if (ctlTrainUI.isRTSTrain)
        {
            i.rtsTrain(ctlTrainUI.trainCostData);
            // This screen stays open: before another press comes, check again whether the order can be paid.
            ctlTrainUI.updateUI();
            return;
        }
        if (!i.train(ctlTrainUI.trainCostData)) return;
        u.toast(i.lng.getText("TrainSuccess"), "green");
        u.ctlAudio?.selBarrack();
        i.getRandomRewards("train");
        i.finishTask("task2");
        u.unsetPopupUI();
        u.ctlNoticeUI?.finishErrand("task2");
        if (!i.isQuestFinished("task3")) u.ctlNoticeUI?.startNotice("n8");
    }
}
