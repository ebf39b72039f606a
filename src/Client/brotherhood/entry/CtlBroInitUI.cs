using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>
/// Where a player without a brotherhood joins or founds one. If a brotherhood accepts him while this is open, he is told so, and sees its hall.
/// </summary>
public class CtlBroInitUI : LiveView
{
    [Scene] public CtlMutexElement joinTab;

    private Impatience answer;

    public override void OnEnabled() => joinTab.OnPointerDown(null);

    public override void updateUI()
    {
        answer.Wait(i);
        if (!u.isPlayerInBrotherhood() || i.brotherhood is null) return;
        u.openBrotherhood();
        u.celebrate(i.lng.getText("BroWelcome").Replace("[1]", u.getBrotherhoodName()), "btnBrotherhood", "success");
    }
}
