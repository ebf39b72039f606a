using Quorvel.Client;

namespace Quorvel.Tests;

/// <summary>What the newcomer does for the council, and gets from it.</summary>
public sealed partial class Newcomer
{
    /// <summary>Pays his tribute once a day, for the gems that it earns.</summary>
    private string PayTribute()
    {
        if (!game.checkCouncilRespectTime() || Stock("money") < game.getCouncilRespectPrice()) return null;
        client.UI.setPopupUI(client.UI.councilUI, "");
        var tribute = client.Find("councilRespectUI").Get<CtlCouncilPayRespect>();
        tribute.Object.Active = true;
        client.Advance(0.1);
        tribute.doDonation();
        client.UI.unsetPopupUI();
        return "tribute";
    }
}
