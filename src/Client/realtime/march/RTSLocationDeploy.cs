using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>The routes to the chosen place on the battle map, and the marches on them. Updated whenever something changes there.</summary>
public class RTSLocationDeploy : GameBehaviour
{
    [Scene("icon")] public Image iconImage;

    /// <summary>The route that is always open.</summary>
    [Scene("normalChannelObj")] public RTSMarchChannel normalMarchChannel;

    [Scene("channelList")] public List<RTSMarchChannel> channelItemList;
    [Scene("marchList")] public List<RTSMarchElement> marchItemList;
    [Scene] public SceneObject channelDeployUI, noMarches;

    /// <summary>
    /// The place's records: its settings, what everybody sees, what the player has there, and what his
    /// brotherhood has there. A record that doesn't exist is null.
    /// </summary>
    public XSONObject staticPointer, dynCityPointer, dynPlayerPointer, dynBroPointer;

    private RTSMap rtsMap => u.rtsMap;

    [Scene] public KeepsRoom wayRoom;

    /// <summary>Closes the form for choosing soldiers, too. It opens again when the player chooses a route.</summary>
    public override void OnDisabled()
    {
        channelDeployUI.Active = wayRoom.holds = false;
        marchItemList.Close();
    }

    public override void OnEnabled()
    {
        initPointers();
        if (staticPointer is null) return;
        iconImage.Sprite = u.getSprite(staticPointer.Text("icon"));
        show(normalMarchChannel, "normal", null);
        var channels = dynBroPointer.At("marchChannels") ?? XSONObject.obj;
        for (var at = 0; at < channelItemList.Count; at++)
        {
            channelItemList[at].Object.Active = at < channels.Count;
            if (at < channels.Count) show(channelItemList[at], channels.keys[at], channels[at]);
        }
        // If marches are already listed, the list keeps its height, so that the row under the player's pointer doesn't move.
        wayRoom.holds = marchItemList[0].Object.Active;
        noMarches.Active = marchItemList.ShowMarches(dynCityPointer, dynPlayerPointer, dynBroPointer) == 0;
        if (channelDeployUI.Active) channelDeployUI.Get<RTSDeployUI>().refresh();
    }

    /// <summary>Whether there are no marches, and no routes except the one that is always open.</summary>
    public bool hasOneWay => noMarches.Active && !channelItemList.Exists(static way => way.Object.Active);

    public virtual void initPointers()
    {
        var id = rtsMap.activeLocationID;
        staticPointer = i.d.db.At("gameSettings", "RTSLocations", id ?? "");
        (dynCityPointer, dynPlayerPointer, dynBroPointer) = (rtsMap.getCity(id), rtsMap.getPlayerCity(id), rtsMap.getBroCity(id));
        if (staticPointer is not null) return;
        xDebug.LogError("u.rtsMap.activeLocationID " + id + " 不存在");
        Object.Active = false;
    }

    public virtual string getLocationName() => u.getPlaceName(rtsMap.activeLocationID);

    private void show(RTSMarchChannel row, string id, XSONObject channel)
    {
        (row.channelID, row.channelInfo, row.targetCityID) = (id, channel, rtsMap.activeLocationID);
        row.updateUI();
    }
}
