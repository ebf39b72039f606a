using Quorvel.Client;

namespace Quorvel.Tests;

/// <summary>In the casino, the newcomer uses the day's free bets. He stakes gold only while his treasuries are full.</summary>
public sealed partial class Newcomer
{
    private string Bet()
    {
        if (isCounted || Level("palace") < db.Int("gameSettings", "pvpControl", "casinoUnlockPalaceLv")) return null;
        game.refreshVIPBet();
        var (free, gold) = (game.getVIPBetLeft() > 0, new BetTerms(game, isGem: false, 10));
        if (!free && (!IsFull("money") || !gold.isPayable)) return null;
        client.UI.setPopupUI(client.UI.casinoUI, "");
        client.Advance(0.1);
        client.Find(free ? "casinoUI/vipBetBtn" : "casinoUI/goldTenTimesBtn").Get<BtnBet>().OnPointerDown(null);
        client.UI.unsetPopupUI();
        return free ? "bets for free" : $"bets {gold.price} gold";
    }
}
