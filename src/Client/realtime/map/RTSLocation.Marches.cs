using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>
/// The armies on their way to a place. The arena's data may list a march up to three times: for the player, for his brotherhood and for everybody. Even
/// so, each march gets only one marker on the map.
/// </summary>
public partial class RTSLocation
{
    /// <summary>Holds the roads of all places, and the armies on them.</summary>
    public SceneObject marchUI;

    /// <summary>
    /// The markers of the player's marches, of his brotherhood's and of all others. The keys are the marches' ids. Even after a march has arrived,
    /// its marker stays here as long as the arena's data lists the march.
    /// </summary>
    public Dictionary<string, RTSMarchAnim> playerMarchQueue = [], broMemberMarchQueue = [], otherMarchQueue = [];

    /// <summary>The roads to this place. The key of each road is the place where it begins.</summary>
    public Dictionary<string, RTSMarchContainer> containerTable = [];

    private string arenaOfMarches;

    public virtual void generateMarchAnim(XSONObject pointer, string type)
    {
        if (pointer?["marchData"] is not { } marches) return;
        for (var at = 0; at < marches.Count; at++)
        {
            var (id, march) = (marches.keys[at], marches[at]);
            if (find(id) is { } known)
            {
                // The player who sent the march may have paid to make it arrive sooner.
                if (!known.Destroyed && known.marchType == type) known.initObjs(known.distance, known.forwardAngle, type, march);
                continue;
            }
            if (getBand(march.Text("sourceCity")) is not { } band) continue;
            var marker = Stage.Templates.Instantiate("RTS/MarchObj", band.Object).Get<RTSMarchAnim>();
            marker.initObjs(band.distance, band.forwardAngle, type, march);
            marker.Object.Active = true;
            (type switch { "player" => playerMarchQueue, "bro" => broMemberMarchQueue, _ => otherMarchQueue })[id] = marker;
        }
    }

    /// <summary>
    /// Removes the markers of marches that are no longer listed, such as those that were called back. Strangers' markers aren't removed here. They
    /// disappear by themselves when they reach the place.
    /// </summary>
    public virtual void checkMarchAnim(XSONObject pointer, string type)
    {
        if (pointer?["marchData"] is not { } marches) return;
        var queue = type == "player" ? playerMarchQueue : type == "bro" ? broMemberMarchQueue : null;
        if (queue is null || queue.Count == 0) return;
        foreach (var id in queue.Keys.Where(id => !marches.HasField(id)).ToList())
        {
            xDebug.Log($"march key {id} 已经删除");
            if (!queue[id].Destroyed) queue[id].Object.Destroy();
            queue.Remove(id);
        }
    }

    private void refreshMarches()
    {
        generateMarchAnim(dynPlayerPointer, "player");
        generateMarchAnim(dynBroPointer, "bro");
        generateMarchAnim(dynCityPointer, "other");
        checkMarchAnim(dynPlayerPointer, "player");
        checkMarchAnim(dynBroPointer, "bro");
        // A stranger's march that has arrived must be remembered as long as it is listed. Otherwise, it would get a new marker.
        if (dynCityPointer?["marchData"] is not { } strangers) return;
        foreach (var (id, marker) in otherMarchQueue)
            if (marker.Destroyed && !strangers.HasField(id)) otherMarchQueue.Remove(id);
    }

    /// <summary>Forgets the marches of the previous arena, and who held this place in that arena.</summary>
    private void forget()
    {
        (arenaOfMarches, lastOwner, weaponReady) = (i.activeUAID, null, 0);
        foreach (var band in containerTable.Values) band.Object.Destroy();
        containerTable.Clear();
        playerMarchQueue.Clear();
        broMemberMarchQueue.Clear();
        otherMarchQueue.Clear();
    }

    private RTSMarchAnim find(string id) => playerMarchQueue.GetValueOrDefault(id) ?? broMemberMarchQueue.GetValueOrDefault(id) ?? otherMarchQueue.GetValueOrDefault(id);

    private RTSMarchContainer getBand(string source)
    {
        if (containerTable.TryGetValue(source, out var known)) return known;
        if (rtsMap.getLocation(source) is not { } from)
        {
            xDebug.LogError($" city 对应对象不存在 {source}");
            return null;
        }
        var band = Stage.Templates.Instantiate("RTS/MarchContainer", marchUI).Get<RTSMarchContainer>();
        band.setInitPoints(from, Object);
        band.Object.Active = true;
        return containerTable[source] = band;
    }
}
