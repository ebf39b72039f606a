using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>
/// A march in a list: from where to where, how far it has come, and who marches. The player can call back a march of his own, or pay to make it arrive
/// sooner.
/// </summary>
public class RTSMarchElement : GameBehaviour
{
    /// <summary>The march's id.</summary>
    public string umid;
    public XSONObject marchInfo;

    public long startTime, duration;

    /// <summary>The share of its route that the army has covered.</summary>
    public float marchPercent;

    [Scene("sourceCity")] public Text sourceCityText;
    [Scene("destinationCity")] public Text destinationCityText;
    [Scene("marchLine")] public Image marchLineImage;
    [Scene("marchCountdown")] public Text marchCountdownText;
    [Scene] public SceneObject orders, accelerateBtn, ended;

    /// <summary>Whether the march has ended since the player opened the list: the army has arrived, fought or gone home.</summary>
    public bool isOver;
    [Scene("armyContainer")] public RTSArmyElement rtsArmyElement;

    private OnePress press;

    private bool isOwn => u.rtsMap.getPlayerCity(marchInfo.Text("targetCity")).At("marchData", umid) is not null;

    public override void OnEnabled()
    {
        if (marchInfo is not null) updateUI();
    }

    public virtual void updateUI()
    {
        (sourceCityText.Value, destinationCityText.Value) = (u.getPlaceName(marchInfo.Text("sourceCity")), u.getPlaceName(marchInfo.Text("targetCity")));
        startTime = marchInfo.Long("startTime");
        duration = marchInfo.Long("channelMarchEnd") - startTime;
        orders.Active = isOwn && !isOver;
        ended.Active = isOver;
        rtsArmyElement.sourceData = marchInfo;
        rtsArmyElement.updateUI();
        OnFrame();
    }

    public override void OnFrame()
    {
        if (marchInfo is null) return;
        marchLineImage.Fill = marchPercent = u.rtsMap.share(startTime, duration);
        var left = startTime + duration - u.rtsMap.now;
        u.showCountdown(marchCountdownText, Math.Max(0, left));
        // After its arrival, an army may have to wait in front of the place while others fight. Paying can't shorten this wait.
        accelerateBtn.Active = left > 0;
    }

    public virtual void openAccelerateUI()
    {
        (u.rtsMap.activeMarchID, u.rtsMap.activeMarchInfo) = (umid, marchInfo);
        u.rtsMap.useAccelerateUI.Active = true;
    }

    /// <summary>Calls back the march. The second press of a double click is ignored, because another march may be in this row by then.</summary>
    public virtual void recall()
    {
        if (press.Take(i)) i.recallMarch(umid);
    }
}
