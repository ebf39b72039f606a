using Quorvel.Client;
using Quorvel.Engine;

namespace Quorvel.Tests;

/// <summary>A guest lets his people learn civilizations, and improves strategies. He plays with the mouse, and closes the game several times.</summary>
public sealed class ResearchPlayedTests : PlayedGame
{
    private XSONObject Record(int number) => db["civilizations"]["civilization" + number];
    private long Points => Stock("civilizationRes");

    private void Press(string type, string button)
    {
        CloseScreen();
        client.Click("BuildingUICanvas/" + db["buildings"].keys.First(id => db["buildings"][id].Text("type") == type));
        client.Click("buildingPopupButtons/" + button);
    }

    private void Learn(int number)
    {
        client.Until(() => Record(number).Int("unlocked") == 1, 5);
        client.Click($"civilizationUI/civilization{number - 1}");
        client.Advance(0.3);
        client.Click("civilizationUI/evolveButton");
        Assert.True(Record(number).Flag("upgrading"), "the people didn't start to learn civilization " + number);
    }

    /// <summary>After a week away, a message for each of them would keep the player watching for a while.</summary>
    [Fact]
    public void Civilizations_that_were_learned_at_the_same_time_are_announced_together()
    {
        Build("EvolutionLab");
        client.Until(() => Record(1).Int("unlocked") == 1, 5);
        foreach (var number in new[] { 1, 2, 3 }) Record(number).Set(("upgrading", true), ("upgradeUntil", game.d.serverTime + 1000));
        client.Until(() => client.UI.toastMsg.toastQueue.Exists(static toast => toast["msg"].str == "Your people have learned: Agriculture, Mining, Animal Husbandry"), 5);
    }

    [Fact]
    public void Learning_civilizations_lets_the_bank_reach_level_five()
    {
        Build("EvolutionLab");
        Build("Bank");

        // The lab produces the points that the first civilization costs.
        client.Until(() => Points >= db.Long("Civilizations", "civilization1", "civilizationRes"), 130);
        Press("EvolutionLab", "buttonEvolve");
        Assert.Equal("civilizationName1", game.lng.mgr.First(text => text.Value == client.Text("civilizationUI/civTitle")).Key);
        Learn(1);
        client.Until(() => Record(1).Int("curStat") == 1, 20);

        // Skips ahead, because the next civilizations need larger stores, a larger palace, and hours of time.
        db["playerInfo"]["civilizationRes"].Set(("curPoints", 50_000), ("maxPoints", 60_000));
        db["buildings"].SetField("palaceLv", 3);
        foreach (var building in db["buildings"].keys.Select(id => db["buildings"][id]).Where(building => building.Text("type") is "EvolutionLab" or "Bank")) building.SetField("lv", 4);
        db["buildings"].Set(("evolutionLabLv", 4), ("bankLv", 4));
        game.sync.setBuilding();
        Learn(2);
        Return(after: 60_000);
        Assert.True(Record(2).Flag("upgrading"));
        var attack = db.Int("units", "heavyInfantry", "atk");
        Return(after: 60_000);
        client.Until(() => Record(2).Int("curStat") == 1, 3);
        Assert.Equal(attack + 5, db.Int("units", "heavyInfantry", "atk"));

        // Gems finish the next civilization, and are paid only once.
        Press("EvolutionLab", "buttonEvolve");
        Learn(3);
        client.Advance(0.3);
        client.Click("civilizationUI/finishButton");
        client.Advance(0.3);
        var gems = db.Int("playerInfo", "gem") - game.gemUsageInfo.Int("price");
        client.Click("gemUsageUI/buttonUseGem");
        client.Until(() => Record(3).Int("curStat") == 1, 2);
        Assert.Equal(gems, db.Int("playerInfo", "gem"));

        foreach (var lessons in new[] { new[] { 6, 7 }, [8], [9] })
        {
            Press("EvolutionLab", "buttonEvolve");
            foreach (var lesson in lessons) Learn(lesson);
            Return(after: 3_600_000);
            client.Until(() => lessons.All(lesson => Record(lesson).Int("curStat") == 1), 3);
        }
        db["playerInfo"]["material"].Set(("curPoints", 60_000), ("maxPoints", 60_000));
        Press("Bank", "buttonUpgrade");
        client.Click("buildingUpgradeUI/upgradeButton");
        client.Advance(1);
        Return(after: 600_000);
        client.Until(() => db.Int("buildings", "bankLv") == 5, 3);

        // On another device, the player finds all of this.
        var soldiers = db["units"].ToString();
        Return(device: 1);
        Assert.Equal([1, 2, 3, 6, 7, 8, 9], Enumerable.Range(1, 37).Where(number => Record(number).Int("curStat") == 1));
        Assert.Equal((5, soldiers), (db.Int("buildings", "bankLv"), db["units"].ToString()));
    }

    [Fact]
    public void Strategies_and_magic_have_an_effect_in_the_next_battle_and_magic_lasts_four_hours()
    {
        db["buildings"].SetField("palaceLv", 3);
        db["playerInfo"].SetField("gem", 250);
        foreach (var resource in new[] { "material", "civilizationRes" }) db["playerInfo"][resource].Set(("curPoints", 60_000), ("maxPoints", 60_000));
        Build("Intelligence");
        Press("Intelligence", "buttonResearch");
        // The Intelligence Bureau reaches its next level while the player has the screen open.
        Assert.True(client.Shows("researchUI/WaterFlank/coverUI"));
        db["buildings"].SetField("intelligenceLv", 2);
        client.Advance(0.3);
        Assert.False(client.Shows("researchUI/WaterFlank/coverUI"));
        client.Click("researchUI/WaterBait/upgradeButton");
        Assert.True(game.isStrategyUpgrading("WaterBait"));
        Return(after: 60_000);
        Assert.Equal("WaterBait", game.getStrategyUpgradingIndex());
        Return(after: 60_000);
        var other = server.Guest();
        client.Until(() => Seen("strategies", "WaterBait", "strength") == 20, 3);

        // Gems finish the next step.
        Press("Intelligence", "buttonResearch");
        client.Click("researchUI/WaterBait/upgradeButton");
        client.Advance(0.3);
        client.Click("researchUI/WaterBait/finishButton");
        client.Advance(0.3);
        client.Click("gemUsageUI/buttonUseGem");
        client.Until(() => Seen("strategies", "WaterBait", "strength") == 40, 3);
        db["playerInfo"].SetField("gem", 250);

        // Night magic can't be cast by day, nor day magic at night.
        client.Click("researchUI/magicTab");
        client.Click($"researchUI/{(game.dayOrNight() ? "scroll1" : "scroll2")}/activateButton");
        client.Advance(0.1);
        Assert.False(client.Shows("confirmUI"));
        client.Press(Key.Escape);

        Cast();
        client.Until(() => Seen("buff", "WarofGod", "valid") == 1, 3);
        Return(after: 4 * 3_600_000);
        client.Until(() => db.Int("buff", "WarofGod", "valid") == 0, 3);
        Assert.Equal((0, 150), (Seen("buff", "WarofGod", "valid"), db.Int("playerInfo", "gem")));
        Cast();
        Assert.InRange(game.getMagicCountdown("scroll8"), 4 * 3_600_000 - 2000, 4 * 3_600_000);

        // With too few gems, no more magic can be cast. Another device has the same state.
        Assert.False(client.Find("researchUI/scroll9/activateButton").Get<Button>().Interactable);
        client.Until(() => Seen("buff", "WarofGod", "valid") == 1, 3);
        Return(device: 1);
        Assert.Equal((40, 40, 1, 50), (db.Int("strategies", "WaterBait", "raw"), db.Int("strategies", "WaterBait", "strength"), db.Int("buff", "WarofGod", "valid"), db.Int("playerInfo", "gem")));

        void Cast()
        {
            Press("Intelligence", "buttonResearch");
            client.Click("researchUI/magicTab");
            client.Click("researchUI/scroll8/activateButton");
            // The game asks first. Only a yes costs gems.
            client.Advance(0.1);
            client.Click("confirmUI/okButton");
        }

        // The state that opponents see, and that the server uses in the player's battles.
        long Seen(string part, string what, string value) => server.Revenge(other, on: game.d.uuid)[part][what][value].n;
    }
}
