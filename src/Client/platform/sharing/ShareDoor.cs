using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>
/// Shows a row that offers to share the city, but only while sharing is possible. This is checked when the screen
/// opens, when the time of the next offer has changed, and when that time has come.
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
