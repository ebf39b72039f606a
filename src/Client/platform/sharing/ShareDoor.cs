using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>
/// Offers to share the city while a share is due. It checks this when its screen opens, when
/// the time of the next share has changed, and when that time has come.
/// </summary>
public class ShareDoor : GameBehaviour
{
    [Scene] public SceneObject shareRow;

    private (long, bool) asked;

    public override void OnEnabled() => ask();

    public override void OnFrame()
    {
        if (next != asked) ask();
    }

    private (long, bool) next
    {
        get
        {
            var time = i.d.db.Long("playerInfo", "nextShareNotice");
            return (time, i.d.serverTime >= time);
        }
    }

    private void ask()
    {
        shareRow.Active = i.nextShareAvailable();
        asked = next;
    }
}
