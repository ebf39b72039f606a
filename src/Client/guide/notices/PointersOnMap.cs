using System.Numerics;
using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>Points at a rally point of the battle map.</summary>
public class NoticeOfRally : NoticeOnMap
{
    protected override bool leadsTo(RTSLocation place) => UIEngine.isRallyPoint(place.locationID);

    public virtual void choose() => press();
}

/// <summary>Points at a free city, as soon as the player has soldiers on the battle map.</summary>
public class NoticeOfFreeCity : NoticeOnMap
{
    protected override bool leadsTo(RTSLocation place) =>
        !UIEngine.isRallyPoint(place.locationID) && u.rtsMap.getCity(place.locationID).Text("ownerInfo", "uuid") == "" && u.rtsMap.hasTroops;

    public virtual void choose() => press();
}

/// <summary>Points at the suitable place on the battle map that is nearest to the view's middle. Stays on that place while it can be seen.</summary>
public abstract class NoticeOnMap : NoticePointer
{
    protected override bool needsThing => true;

    protected abstract bool leadsTo(RTSLocation place);

    protected override SceneObject find()
    {
        if (!u.RTSUI.Active || i.isArenaOver) return null;
        var goal = target is { Destroyed: false } && isGoal(target) ? target : null;
        if (goal is null)
        {
            var (middle, nearest) = (new Vector2(Stage.View.Width, Stage.View.Height) / 2, float.MaxValue);
            var places = u.rtsMap.cityList.Children;
            for (var at = 0; at < places.Count; at++)
            {
                var distance = Vector2.DistanceSquared(places[at].ScreenPoint(), middle);
                if (distance < nearest && isGoal(places[at])) (goal, nearest) = (places[at], distance);
            }
        }
        return goal is not null && canPress(goal) ? goal : null;
    }

    protected void press() => target?.Get<RTSLocation>().OnPointerClick(Stage.Pointer.Event);

    private bool isGoal(SceneObject place) => place.ActiveInScene && IsInSight(place) && leadsTo(place.Get<RTSLocation>());
}
