/*
 * Proves that rows appended to the text tables are enough to bring new things into a running game.
 * A first session saves a world and a device while the tables have their usual length. Play then
 * lengthens the tables before it starts a server on that world, because nothing may have been made
 * from them by then. A Tour visits the screens with the old device and then with a newcomer, both
 * on the same server. Its steps depend on their order: Grow prepares the city, and later steps use
 * what earlier ones left.
 */
using Quorvel.Client;
using Quorvel.Engine;

namespace Quorvel.Tests;

/// <summary>
/// A new row in a table is enough to add something to the game, such as a scroll. Players see it on its screen, and can find it, use it and give it
/// away, even if they began to play before the row was added.
/// </summary>
[Collection(ClientTrees.Name)]
public sealed class LongerTablesTests
{
    // The new rows are numbered after the last ones in the tables, so that a designer can use the next numbers without breaking this test.
    private static readonly NumberedRow scrolls = MoreRows.Last("Scrolls", "scroll"), compounds = MoreRows.Last("CompoundScrolls", "compoundScroll"),
        civilizations = MoreRows.Last("Civilizations", "civilization"), bankLevels = MoreRows.Last("Buildings.Bank", "lv"), battles = MoreRows.Last("Campaigns", "battle"),
        quests = MoreRows.Last("Tasks", "task"), ranks = MoreRows.Last("Ranks", "rank"),
        gifts = MoreRows.Last("gameSettings.shopControl.treasure", "gemPkg");

    private static readonly string[] items = [.. MoreRows.Names("Items")];
    /// <summary>
    /// Static fields are set in the order in which they are written, so the fields above must stay
    /// above these. If the last scroll is scroll110, scroll becomes scroll111 and rageScroll
    /// scroll112. The row for an item has no number, so item counts the names instead: after 12
    /// items it is item13.
    /// </summary>
    private static readonly string scroll = scrolls.Next(), rageScroll = scrolls.Next(2), compound = compounds.Next(), civilization = civilizations.Next(), battle = battles.Next(),
        quest = quests.Next(), item = $"item{items.Length + 1}";

    [Fact]
    public void A_new_row_in_a_table_is_all_that_a_new_thing_needs()
    {
        using var world = new TemporaryFolder();
        using var device = new TemporaryFolder();
        // Server and client are disposed at the end of this block, before Play gets their folders.
        // The folders themselves last until the method ends.
        using (var server = new TestServer(world.Path))
        using (var client = new TestClient(server: server, data: device.Path))
        {
            client.PlayAsGuest();
            Assert.True(client.Stage.Finish(Device.Patience));
        }
        Worlds.Anew(Play, world.Path, device.Path);
    }

    /// <summary>Plays in a world with longer tables: first on a device that played there before, then as a newcomer.</summary>
    /// <param name="before">The folder of the device that played before.</param>
    internal static void Play(string world, string before)
    {
        // Each pair names the row to follow and then the new row. Both scrolls follow the same old
        // row and keep the order given here. Some rows need others: the compound is made of the
        // two new scrolls, and the quest asks for the bank level that another row adds.
        MoreRows.Add(
            // The names begin with "Longer" so that they differ from any that a designer may add, such as "ArcherRage".
            (scrolls.Behind, $"{scroll}  LongerSweep  Archer  Gossamer  YewWood  150  10  atkSplash  1"),
            (scrolls.Behind, $"{rageScroll}  LongerRage  Archer  Gossamer  Feather  150  10  rage  1"),
            (compounds.Behind, $"{compound}  LongerLuck  Archer  Gossamer  Feather  1000  60  LongerSweep  LongerRage  atkCriticalOdd  2"),
            ($"Items {items[^1]}", "Gossamer  Archer"),
            (civilizations.Behind, $"{civilization}  Weaving  1  -  40  15s  25"),
            ("gameSettings.policyConfig.policies arabicCiv", "longerCiv  wood  cotton  cereals  moneyBuff"),
            ("gameSettings.equipmentConfig.equipments goddessNecklace", "longerBow  iron  copper  sulfur  lightInfantryAtk"),
            (bankLevels.Behind, $"{bankLevels.Next()}  22h  6_000_000  10  3700  9000  1_100_000  33"),
            (battles.Behind, $"{battle}  1  Kadesh  1274 BC"),
            (quests.Behind, $"{quest}  buildings  palaceLv  10  bankLv  {bankLevels.Number + 1}  20  2  300"),
            ("gameSettings.itemControl box3", "longerBox  50  kingship  star5"),
            ("gameSettings.shopControl.resource civilizationResLarge", "moneyHalf  moneyLarge  money  40"),
            ("gameSettings.shopControl.arena gemPkg", "longerPkg  ChestGem  gem  -  50  450"),
            ("gameSettings.shopControl.brotherhood gemPkg", "longerPkg  ChestGem  gem  -  -  50  450  -"),
            ("gameSettings.shopControl.item expPkg3", "longerExpPkg  20_000  280"),
            (gifts.Behind, $"{gifts.Next()}  50  20  1"),
            (ranks.Behind, $"{ranks.Next()}  199_999  1  20  0"));
        using var server = new TestServer(world) { Now = TestTime.Now };
        using var newcomer = new TemporaryFolder();
        foreach (var device in new[] { before, newcomer.Path })
        {
            using var client = new TestClient(server: server, data: device);
            if (device != before) client.PlayAsGuest();
            client.Until(() => client.UI.initFinished && client.UI.sceneLoaded && client.Game.itemCacheBuilt, 60);
            new Tour(client, server).GoRound();
        }
    }

    private sealed class Tour(TestClient client, TestServer server)
    {
        private DataEngine game => client.Game;
        private UIEngine ui => client.UI;
        private XSONObject db => game.d.db;
        private XSONObject player => db["playerInfo"];

        public void GoRound()
        {
            Grow();
            Scrolls();
            Brotherhood();
            Bank();
            Civilization();
            King();
            Campaign();
            Quest();
            Shop();
            // 150,000 is less than the 199,999 in the new rank's row, yet the new rank is
            // expected, so that number is the upper end of the rank and not its start.
            Assert.Equal(ranks.Number + 1, game.getHonorRankLv(150_000));
        }

        /// <summary>Gives the city everything that the new things require.</summary>
        private void Grow()
        {
            server.Ripen(game.d.uuid);
            db["units"]["lightInfantry"].SetField("unitPhase", 1);
            // The totals here must agree with the three building records below: the palace "1",
            // the bank "2" and the lab "3". The bank gets the last level of the old table, so that
            // its next upgrade leads to the new row.
            db["buildings"].Set(("palaceLv", 10), ("barrackLv", 1), ("bankNr", 1), ("bankLv", bankLevels.Number), ("evolutionLabNr", 1), ("evolutionLabLv", 1), ("buildingCount", 3));
            db["buildings"]["1"].SetField("lv", 10);
            foreach (var (id, type, lv) in new[] { ("2", "Bank", bankLevels.Number), ("3", "EvolutionLab", 1) })
                db["buildings"].SetField(id, XSONObject.obj.With(("type", type), ("lv", lv), ("x", 170 * (id == "2" ? 1 : -1)), ("y", 60), ("z", 0), ("upgrading", false), ("upgradeUntil", 0), ("currentAmount", 0)));
            db["civilizations"]["civilization33"].SetField("curStat", 1);
            foreach (var store in Names.Resources) player[store].Set(("curPoints", 9_000_000), ("maxPoints", 10_000_000));
            player.SetField("gem", 5000);
            game.sync.setBuilding();
            db.Arm(1, 50);
            game.sync.setUnits();
            // The scene is built again, because the bank and the lab were written straight into
            // the data and the tour has to click on the bank later.
            ui.Run(ui.initScene());
            client.Until(() => ui.sceneLoaded, 10);
            game.buildScrollItemCacheThread();
        }

        private void Scrolls()
        {
            string[] scrolls = [scroll, rageScroll], things = [item, "item1", "item2"];
            Assert.Superset(scrolls.ToHashSet(), Found(game.getScroll));
            Assert.Contains(item, Found(game.getItem));
            // Five of each are added, and the later counts follow from that: activating the rage
            // scroll takes one new item and leaves 4, and the compound takes one sweep scroll,
            // which leaves 4 for Brotherhood to donate.
            for (var count = 0; count < 5; count++)
            {
                game.addScroll(List(scrolls));
                game.addItem(List(things));
            }

            Open(ui.inventoryUI);
            Choose(rageScroll);
            client.Click("inventoryUI/activateButton");
            client.Until(() => game.getScrollPower("scroll", rageScroll) == 2, 11);
            Assert.Equal((1, 4), (db.Int("units", "lightInfantry", "rage"), db.Int("items", item, "count")));
            client.Click("inventoryUI/craftTab");
            Choose(compound);
            client.Click("inventoryUI/craftButton");
            Assert.Equal(1, db.Int("compoundScrolls", compound, "lv1Count"));
            client.Click("inventoryUI/itemTab");
            client.Advance(0.3);
            Assert.Contains(item, Listed(ui.ctlInventoryUI.itemElementList, cell => cell.itemIndex));
        }

        private void Brotherhood()
        {
            // Both devices play on one server, so the user's name keeps the two brotherhoods
            // apart. Each tour needs its own, or the donated counts below would add up.
            game.createBrotherhood("Oak " + game.d.username, "bro1", "FR", "");
            client.Until(() => game.getUBID() != "" && !ui.waiting, 30);
            Open(ui.donationUI);
            var gifts = ui.donationUI.Get<CtlDonationUI>();
            // At 1 the slider offers the whole stock, which is why the player's own counts are 0
            // afterwards.
            foreach (var gift in gifts.scrollElementList.Concat(gifts.itemElementList)) gift.sliderItem.Value = 1;
            client.Click("donationUI/donateButton");
            client.Until(() => db.Int("brotherhood", "items", item, "count") > 0, 60);
            Assert.Equal((4, 1), (db.Int("brotherhood", "scrolls", scroll, "lv1Count"), db.Int("brotherhood", "compoundScrolls", compound, "lv1Count")));
            Assert.Equal((0, 0), (db.Int("scrolls", scroll, "lv1Count"), db.Int("items", item, "count")));
        }

        private void Bank()
        {
            ui.unsetPopupUI();
            client.Click("BuildingUICanvas/2");
            client.Click("buildingPopupButtons/buttonUpgrade");
            Assert.Contains($"Lv. {bankLevels.Number + 1}", client.Text("buildingUpgradeUI/buildingNextLv"));
            client.Click("buildingUpgradeUI/upgradeButton");
            // The new row says 22h for this upgrade. Its end is moved to the present server time,
            // so that the test needn't wait for it.
            db["buildings"]["2"].SetField("upgradeUntil", game.d.serverTime);
            client.Until(() => db.Int("buildings", "bankLv") == bankLevels.Number + 1, 5);
            // 540,000 is 60 times the 9000 in the new bank row, so this text shows that the income
            // comes from that row.
            Assert.StartsWith("+540,000/", ui.getCurrentMoneyProduction());
        }

        private void Civilization()
        {
            Open(ui.civilizationUI);
            client.Until(() => db.Int("civilizations", civilization, "unlocked") == 1, 5);
            // The number on the screen is one lower than that of the new civilization: if the
            // table ended with civilization40, the new one is civilization41 but its button is
            // civilization40.
            client.Click("civilizationUI/civilization" + civilizations.Number);
            client.Advance(0.3);
            client.Click("civilizationUI/evolveButton");
            client.Until(() => db.Int("civilizations", civilization, "curStat") == 1, 20);
        }

        private void King()
        {
            Open(ui.kingUI);
            foreach (var (panel, id) in new[] { (ui.ctlKingAdvantageUI2.ctlPolicyUI, "longerCiv"), (ui.ctlKingAdvantageUI2.ctlEquipmentUI, "longerBow") })
            {
                client.Click("kingUI/" + panel.type + "Tab");
                client.Advance(0.3);
                client.Click(panel.slotItemList[0].Object.ScreenPoint());
                Press(panel.advantageItemList.Find(row => row.itemID == id).chooseCoverButton);
            }
            Assert.Equal((1, 1), (game.bm.kingPolicyBuff.Int("moneyBuff"), game.bm.kingEquipmentBuff.Int("lightInfantryAtk")));
        }

        private void Campaign()
        {
            // A draw may bring another battle, so it is repeated until the new one comes. The
            // limit of 100 turns a battle that is never drawn into a failed assertion instead of
            // an endless loop.
            for (var draw = 0; game.campaignBattleID != battle && draw < 100; draw++) game.getCampaignMatch();
            Assert.Equal(battle, game.campaignBattleID);
            client.Advance(0.3);
            client.Click("battleUI/normalAttackButton");
            client.Until(() => game.getAllAttackReports().list.Any(report => report.Text("defenderPlayerInfo", "battleID") == battle), 60);
        }

        private void Quest()
        {
            Open(ui.missionUI);
            Assert.Contains(quest, Listed(ui.ctlMissionUI.questItemList, row => row.index));
        }

        private void Shop()
        {
            client.Until(() => player.Flag(gifts.Next() + "Purchased"), 60);
            // The packages for the arena and the brotherhood cost 450 coins each, so 500 of either
            // kind is enough for one purchase.
            player.Set(("treasureNext", game.d.serverTime + 1), ("broCoin", 500));
            player["arena"].SetField("arenaCoin", 500);
            Open(ui.shopEntranceUI);
            Assert.Equal(gifts.Number + 1, client.Find("shopEntranceUI/giftList").Children.Count(gift => gift.ActiveInScene));
            foreach (var (tab, page, package) in new (string, CtlPackagesUI, string)[]
            {
                ("item", ui.ctlShopItemUI, "longerBox"), ("item", ui.ctlShopItemUI, "longerExpPkg"), ("arena", ui.ctlShopArenaUI, "longerPkg"), ("brotherhood", ui.ctlShopBrotherhoodUI, "longerPkg"),
            })
            {
                // Gems are counted before each purchase, because the check is on the difference:
                // the box costs 50 and the experience package 280, while the two others are paid
                // for in coins and bring 50 gems.
                var gems = player.Long("gem");
                client.Click("shopEntranceUI/" + tab);
                client.Advance(0.3);
                Press(page.shopItemList.Find(row => row.pkgName == package).Object);
                client.Click("confirmUI/okButton");
                Assert.Equal(package switch { "longerBox" => -50, "longerExpPkg" => -280, _ => 50 }, player.Long("gem") - gems);
            }
            // With an empty store the purchase can be read directly: 40 percent of the 10,000,000
            // that Grow set as the maximum is 4,000,000. The range allows 100,000 more for money
            // that the city makes meanwhile.
            player["money"].SetField("curPoints", 0);
            client.Click("shopEntranceUI/resources");
            client.Advance(0.3);
            Press(client.Find("shopEntranceUI/moneyHalf"));
            client.Click("gemUsageUI/buttonUseGem");
            Assert.InRange(player.Long("money", "curPoints"), 4_000_000, 4_100_000);

            Open(ui.inventoryUI);
            client.Click("inventoryUI/shopInventoryTab");
            client.Advance(0.3);
            client.Click(client.Find("inventoryUI/playerItemUI").Get<CtlPlayerItemUI>().playerItemItemList.Find(row => row.itemID == "longerBox").itemActivateButton.ScreenPoint());
            Assert.True(client.Shows("rewardUI"));
        }

        private void Press(SceneObject item)
        {
            // A click goes to a point on the screen, so the row must first be scrolled into view.
            // The pause lets the list come to rest before that point is worked out.
            item.GetInParents<ScrollView>().ScrollTo(item);
            client.Advance(0.5);
            client.Click(item.ScreenPoint());
            client.Advance(0.1);
        }

        private void Open(SceneObject screen)
        {
            ui.setPopupUI(screen, "");
            client.Advance(0.3);
        }

        private void Choose(string id)
        {
            // The list can also hold cells that aren't shown at the moment, so these are passed
            // over. If no visible cell has the id, Find returns null and the test fails here.
            client.Click(ui.ctlInventoryUI.scrollElementList.Find(cell => cell.Object.ActiveInScene && cell.itemIndex == id).Object.ScreenPoint());
            client.Advance(0.1);
        }

        private static IEnumerable<string> Listed<T>(List<T> rows, Func<T, string> name) where T : Behaviour => rows.Where(row => row.Object.ActiveInScene).Select(name);

        private static XSONObject List(string[] ids) => Row.List(ids).ToXSONObject();

        /// <summary>
        /// One search may not bring the new thing, so the results of 300 are gathered in a set,
        /// which drops repeats. Something that is drawn very rarely could still be missed.
        /// </summary>
        private static HashSet<string> Found(Func<string, int, XSONObject> search) =>
            [.. Enumerable.Range(0, 300).SelectMany(_ => search("normal", 3).list).Select(found => found.str)];
    }
}
