using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>Shows the way to a share while one is due. It asks when its screen opens, and when the next time was set.</summary>
public class ShareDoor : GameBehaviour
{
    [Scene] public SceneObject shareRow;

    private long asked;

    public override void OnEnabled() => ask();

    public override void OnFrame()
    {
        if (next != asked) ask();
    }

    private long next => i.d.db.Long("playerInfo", "nextShareNotice");

    private void ask()
    {
        shareRow.Active = i.nextShareAvailable();
        asked = next;
    }
}
