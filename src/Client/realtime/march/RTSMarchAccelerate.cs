using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>The window where the player pays gems to make the chosen march arrive sooner. It closes when the march has arrived.</summary>
public class RTSMarchAccelerate : GameBehaviour
{
    public XSONObject marchInfo;
    public long startTime, duration;

    /// <summary>The share of its route that the army has covered.</summary>
    public float marchPercent;

    [Scene("countdown")] public Text countdownText;
    [Scene("marchLine")] public Image marchLineImage;
    [Scene] public List<AccelerateChoice> choices;

    private OnePress press;

    public override void OnEnabled()
    {
        // This window must be drawn above the popup from which it was opened.
        Object.Index = Object.Parent.Children.Count - 1;
        updateUI();
    }

    public virtual void updateUI()
    {
        marchInfo = u.rtsMap.activeMarchInfo;
        startTime = marchInfo.Long("startTime");
        duration = marchInfo.Long("channelMarchEnd") - startTime;
        foreach (var choice in choices) choice.updateUI();
    }

    public override void OnFrame()
    {
        // An update may have replaced the march's record.
        if (current is { } march && march != marchInfo)
        {
            u.rtsMap.activeMarchInfo = march;
            updateUI();
        }
        var left = startTime + duration - u.rtsMap.now;
        if (left <= 0 || current is null) Object.Active = false;
        marchLineImage.Fill = marchPercent = u.rtsMap.share(startTime, duration);
        u.showCountdown(countdownText, Math.Max(0, left));
        // An offer is hidden if a cheaper one is enough.
        for (var at = 1; at < choices.Count; at++) choices[at].Object.Active = left > choices[at - 1].Saves;
    }

    /// <param name="accelerateKey">The offer's key in the settings, such as "accelerate1".</param>
    public virtual void useAccelerate(string accelerateKey)
    {
        if (press.Take(i)) i.accelerateMarch(u.rtsMap.activeMarchID, accelerateKey);
    }

    private XSONObject current => u.rtsMap.getPlayerCity(marchInfo.Text("targetCity")).At("marchData", u.rtsMap.activeMarchID ?? "");
}

/// <summary>An offer to save a number of minutes for a number of gems.</summary>
public class AccelerateChoice : LiveView
{
    public string accelerateKey;

    [Scene] public Text minutes, price;
    [Scene] public Button accelerateBtn;
    [Scene] public ReasonSign accelerateReason;

    private XSONObject offer => i.d.db.At("gameSettings", "RTSControl", accelerateKey);

    /// <summary>How many milliseconds the offer saves.</summary>
    internal long Saves => offer.Long("minute") * Minute;

    public override void updateUI()
    {
        minutes.Value = "-" + offer.Int("minute") + i.lng.getText("Min").TrimEnd();
        price.Value = u.getNumberText(offer.Int("gem"));
        accelerateReason.SayLack("gem", offer.Int("gem"));
        accelerateBtn.Interactable = !i.isAccelerating;
    }
}
