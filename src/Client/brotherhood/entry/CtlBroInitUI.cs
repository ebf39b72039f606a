using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>Where a player without a brotherhood looks for one. Who is taken in meanwhile is told so, and sees its hall.</summary>
public class CtlBroInitUI : LiveView
{
    /// <summary>Seconds between two heartbeats, of which one brings the answer.</summary>
    private const float Impatience = 8;

    [Scene] public CtlMutexElement joinTab;

    public override void OnEnabled() => joinTab.OnPointerDown(null);

    public override void updateUI()
    {
        i.d.timer = Math.Max(i.d.timer, i.heartbeatInterval - Impatience);
        if (!u.isPlayerInBrotherhood() || i.brotherhood is null) return;
        u.openBrotherhood();
        u.celebrate(i.lng.getText("BroWelcome").Replace("[1]", u.getBrotherhoodName()), "btnBrotherhood", "success");
    }
}
