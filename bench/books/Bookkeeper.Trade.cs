using Quorvel.Client;
using Quorvel.Tests;

namespace Quorvel.Bench;

/// <summary>What the player buys, sells, gives and bets, and the prizes in his letters.</summary>
sealed partial class Bookkeeper
{
    private Goods Sell()
    {
        var (type, thing) = Any([("scroll", "scroll34"), ("item", "item1")]);
        var (count, price) = (dice.Next(1, 20), new SaleTerms(game, type, thing, 1).price);
        return game.sellInventoryItem(type, thing, 1, count) ? new((thing, -count), ("money", count * price)) : null;
    }

    private Goods Give()
    {
        if (game.getUBID() == "") return null;
        var (money, items) = (dice.Next(2) * 1000, dice.Next(1, 6));
        game.donateToBrotherhood(new XSONObject($$$"""{"resource":{"money":{{{money}}}},"scroll":{},"compoundScroll":{},"item":{"item1":{{{items}}}}}"""));
        return OrderPrice;
    }

    private Goods Upgrade()
    {
        var standing = client.UI.buildingUIRoot.Children.Select(static item => item.Get<Building>()).Where(static building => building is { b: true }).ToList();
        if (game.getBuildingUpgradeQuota() < 1 || Any(standing) is not { } chosen || db["buildings"][chosen.buildingID].Flag("upgrading")) return null;
        var record = db["buildings"][chosen.buildingID];
        chosen.upgrade();
        return record.Flag("upgrading") ? new(("material", -db.Long("Buildings", record.Text("type"), "lv" + (record.Int("lv") + 1), "buildMaterial"))) : null;
    }

    private Goods OpenBox() => game.usePlayerItem("box1") ? Goods.OfPrizes(game.boxRewards.ToBSONObject()) - new Goods(("box1", 1)) : null;

    private Goods BuyShield()
    {
        game.addShieldTime(XSONObject.Encode(2L));
        return OrderPrice;
    }

    /// <summary>The council thanks for each tribute with a few gems.</summary>
    private Goods PayTribute()
    {
        var tribute = client.UI.root.GetInChildren<CtlCouncilPayRespect>();
        tribute.resetUI();
        tribute.doDonation();
        return OrderPrice is { } price ? price + new Goods(("gem", player["orders"].list.Last().Long("request", "gems"))) : null;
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

    /// <summary>If the player doesn't have enough gold for a bet, he first sells something.</summary>
    private void EarnStake()
    {
        for (var sales = 0; sales < 5 && !new BetTerms(game, isGem: false, 1).isPayable; sales++) Do(sell);
    }

    private Goods Bet()
    {
        var terms = new BetTerms(game, isGem: dice.Next(4) == 0, 1);
        if (!client.UI.casinoUI.ActiveInScene) client.UI.setPopupUI(client.UI.casinoUI, "");
        var before = db["bet"].At("prizes");
        client.Find("casinoUI/" + (terms.isGem ? "gemOnceBtn" : "goldOnceBtn")).Get<BtnBet>().OnPointerDown(null);
        return db["bet"].At("prizes") is { } prizes && !ReferenceEquals(before, prizes)
            ? Goods.OfPrizes(prizes.ToBSONObject()) - new Goods((terms.resource, terms.price)) : null;
    }

    /// <summary>Even before the player takes the prize in a letter, it is his.</summary>
    private void GetLetter()
    {
        var letter = Row.Of(("msgType", "SoloMission"), ("rank", "1"), ("rewards", Row.Of(("gem", dice.Next(1, 9)), ("money", dice.Next(2) * 40_000))));
        server.World.Do(() => server.World.Players.Find(Id).Send(letter));
        Enter(letter);
    }

    private void Enter(BSONObject letter)
    {
        if (!booked.Add(letter.Text("umid"))) return;
        if (letter.HasField("rewards") && !letter.HasField("hide")) ledger.EnterEvent("letter", Goods.Listed(letter["rewards"]), Played);
        // A war of brotherhoods brings honor to everybody who fought.
        if (letter.HasField("honor")) ledger.EnterEvent("war ended", new(("honor", long.Parse(letter.Text("honor")))), Played);
        // An army that reaches a city after all defenders have been beaten gets the price of its march back. The letter doesn't say which army it was.
        if (letter.Text("msgType") == "CityTooLate") ledger.Doubt(marchToCity.Name);
        told += Outcome(letter.Long("soldiersFallen") + (letter.Text("msgType") == "MapNews" ? letter.Long("fallen") : 0), letter["paid"]);
    }

    /// <summary>Enters the letters that the world has written by itself, even if the player's device hasn't received them yet.</summary>
    private void EnterLetters() => server.World.Do(() =>
    {
        var own = server.World.Players.Find(Id);
        foreach (var letter in own["interact"]["messages"].list.Concat(own.SectionOrNull("mail")?["messages"]?.list ?? [])) Enter(letter);
    });

    private List<XSONObject> Unclaimed => [.. game.getAllMessages().list.Where(static letter => letter.HasField("rewards") && !letter.Flag("rewardClaimed"))];

    /// <summary>
    /// Takes the prize in a letter, which was in the books since the letter came. If the prize doesn't fit into the stores, the player is asked whether he wants it
    /// anyway, and sometimes he answers only later.
    /// </summary>
    private Goods Claim()
    {
        if (client.UI.ctlRoomUI.Object.ActiveInScene) client.UI.ctlRoomUI.confirm();
        else if (Any(Unclaimed) is { } letter)
        {
            Enter(letter.ToBSONObject());
            client.UI.claimMail(letter.Text("umid"), client.UI.root, null);
            if (dice.Next(2) == 0) client.UI.ctlRoomUI.confirm();
        }
        else return null;
        return [];
    }

    private Goods DeleteLetter()
    {
        if (Any(Unclaimed) is not { } letter) return null;
        var lost = Goods.Listed(letter["rewards"].ToBSONObject());
        game.deleteMessageByUMID(letter.Text("umid"));
        return new Goods() - lost;
    }
}
