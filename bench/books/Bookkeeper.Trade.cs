using Quorvel.Client;
using Quorvel.Tests;

namespace Quorvel.Bench;

/// <summary>What the player buys, sells, gives and bets, and the prizes in his letters.</summary>
sealed partial class Bookkeeper
{
    private const int FullMailbox = 50;

    private Goods Sell()
    {
        var (type, thing) = Any([("scroll", "scroll34"), ("item", "item1")]);
        var (count, price) = (dice.Next(1, 20), new SaleTerms(game, type, thing, 1).price);
        var room = new StoreRoom(game, "money").free;
        return game.sellInventoryItem(type, thing, 1, count) ? new((thing, -count), ("money", Math.Min(room, count * price))) : null;
    }

    private Goods Give()
    {
        if (game.getUBID() == "") return null;
        game.donateToBrotherhood(new XSONObject($$$"""{"resource":{"money":{{{dice.Next(2) * 1000}}}},"scroll":{},"compoundScroll":{},"item":{"item1":{{{dice.Next(1, 6)}}}}}"""));
        return player["orders"].Count == 0 ? null : new Goods() - Goods.OfPrice(player["orders"].list.Last()["takes"].ToBSONObject());
    }

    /// <summary>Buys a resource for gems.</summary>
    private Goods Refill()
    {
        var (store, size) = (Any(Names.Resources), Any(["Small", "Medium"]));
        var amount = game.getShopItemGoodNr("resource", store + size, false);
        game.gemRequestBuyResource("refillResource", store, amount, "");
        var price = game.gemUsageInfo.Long("price");
        return amount > 0 && price > 0 && game.doGemUsage() ? new((store, amount), ("gem", -price)) : null;
    }

    /// <summary>Bets gold or gems. If the player doesn't have enough gold, he first sells something.</summary>
    private Goods Bet()
    {
        var isGem = dice.Next(3) == 0;
        var (terms, sold) = (new BetTerms(game, isGem, 1), new Goods());
        for (var sales = 0; sales < 5 && !new BetTerms(game, isGem, 1).isPayable; sales++) sold += Sell() ?? [];
        if (!client.UI.casinoUI.ActiveInScene) client.UI.setPopupUI(client.UI.casinoUI, "");
        var before = db["bet"].At("prizes");
        client.Find("casinoUI/" + (isGem ? "gemOnceBtn" : "goldOnceBtn")).Get<BtnBet>().OnPointerDown(null);
        if (db["bet"].At("prizes") is not { } prizes || ReferenceEquals(before, prizes)) return sold.Count > 0 ? sold : null;
        return sold + Goods.OfPrizes(prizes.ToBSONObject()) - new Goods((terms.resource, terms.price));
    }

    /// <summary>A letter with a prize, or fifty of them. Even before the player takes a prize, it is his.</summary>
    private void GetLetters()
    {
        for (var letters = Any([1, 1, FullMailbox]); letters > 0; letters--)
        {
            var prize = Row.Of(("gem", dice.Next(1, 9)), ("money", dice.Next(2) * 40_000));
            server.World.Do(() => server.World.Players.Find(Id).Send(Row.Of(("msgType", "SoloMission"), ("rank", "1"), ("rewards", prize))));
            ledger.EnterEvent("letter", Goods.Listed(prize), Now);
        }
    }

    private XSONObject UnclaimedLetter => Any(game.getAllMessages().list.Where(static letter => letter.HasField("rewards") && !letter.Flag("rewardClaimed")).ToList());

    /// <summary>
    /// Takes the prize in a letter. The prize was in the books since the letter came, but what doesn't fit into the stores is lost. The player is asked first
    /// whether he agrees to that, and sometimes answers only later.
    /// </summary>
    private Goods Claim()
    {
        if (!client.UI.ctlRoomUI.Object.ActiveInScene)
        {
            if (UnclaimedLetter is not { } letter) return null;
            asked = letter.Text("umid");
        }
        var (prize, room) = (game.getMessageByUMID(asked).Long("rewards", "money"), new StoreRoom(game, "money").free);
        if (client.UI.ctlRoomUI.Object.ActiveInScene) client.UI.ctlRoomUI.confirm();
        else client.UI.claimMail(asked, client.UI.root, null);
        if (client.UI.ctlRoomUI.Object.ActiveInScene && dice.Next(2) == 0) client.UI.ctlRoomUI.confirm();
        return game.getMessageByUMID(asked)?.Flag("rewardClaimed") == true ? new(("money", Math.Min(0, room - prize))) : [];
    }

    /// <summary>The letter whose prize the player last wanted to take.</summary>
    private string asked;

    private Goods DeleteLetter()
    {
        if (UnclaimedLetter is not { } letter) return null;
        var lost = Goods.Listed(letter["rewards"].ToBSONObject());
        game.deleteMessageByUMID(letter.Text("umid"));
        return new Goods() - lost;
    }
}
