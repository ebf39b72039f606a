using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>A route to a place on the battle map: the one that is always open, or one that somebody has opened for his brotherhood.</summary>
public class RTSMarchChannel : GameBehaviour
{
    private const string AlwaysOpen = "normal";

    public string channelID, targetCityID;

    /// <summary>The route's record; null for the one that is always open.</summary>
    public XSONObject channelInfo;

    public long startTime, duration;

    /// <summary>How much of the time for which the route stays open has already passed, as a fraction.</summary>
    public float channelPercent;

    [Scene("destinationCity")] public Text destinationCityText;
    [Scene("channelLine")] public Image channelLineImage;
    [Scene("channelTimeleft")] public Text channelTimeleftText;
    [Scene("channelCreator")] public Text channelCreatorText;
    [Scene("channelOwner")] public Text channelOwnerText;
    [Scene("channelSlotNr")] public Text channelSlotNrText;

    /// <summary>Shows how much longer the route stays open and how many of its slots are free. Hidden for the route that is always open.</summary>
    [Scene] public SceneObject limits;

    public override void OnEnabled()
    {
        if (channelID is not null) updateUI();
    }

    public virtual void updateUI()
    {
        destinationCityText.Value = u.getPlaceName(targetCityID);
        channelCreatorText.Value = i.lng.getText("Creator") + " : ";
        // The route that is always open has no creator.
        channelCreatorText.Object.Active = channelID != AlwaysOpen;
        limits.Active = channelID != AlwaysOpen;
        if (channelID == AlwaysOpen)
        {
            startTime = duration = 0;
            channelOwnerText.Value = i.lng.getText("System");
            channelLineImage.Fill = channelPercent = 1;
            channelTimeleftText.Value = i.lng.getText("RemainingPosition") + " : 9999";
            channelSlotNrText.Value = i.lng.getText("BONUS") + " : - -";
            return;
        }
        (startTime, duration) = (channelInfo.Long("startTime"), channelInfo.Long("duration"));
        channelOwnerText.Value = channelInfo.Text("ownerName");
        updateUIInner();
    }

    public override void OnFrame()
    {
        if (channelID is not (null or AlwaysOpen)) updateUIInner();
    }

    /// <summary>Updates what changes with time.</summary>
    public virtual void updateUIInner()
    {
        channelLineImage.Fill = channelPercent = u.rtsMap.share(startTime, duration);
        u.showCountdown(channelTimeleftText, startTime + duration - u.rtsMap.now);
        channelSlotNrText.Value = u.getNumberText(channelInfo.Long("slotLeft")) + "/" + u.getNumberText(channelInfo.Long("slotTotal"));
    }

    public virtual void openDeployUI()
    {
        u.rtsMap.activeDeployChannelID = channelID;
        u.rtsMap.rtsLocationDeploy.channelDeployUI.Active = true;
    }
}
