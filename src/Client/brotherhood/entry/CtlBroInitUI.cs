using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>
/// A player without a brotherhood joins or founds one here. If a brotherhood accepts him while the screen is open, he is welcomed and sees its hall.
/// </summary>
public class CtlBroInitUI : LiveView
{
    [Scene] public CtlMutexElement joinTab;

    public override void OnEnabled() => joinTab.OnPointerDown(null);

    public override void updateUI()
    {
        i.awaitNews();
        if (!u.isPlayerInBrotherhood() || i.brotherhood is null) return;
        u.openBrotherhood();
        u.celebrate(i.lng.getText("BroWelcome").Replace("[1]", u.getBrotherhoodName()), "btnBrotherhood", "success");
    }
}
