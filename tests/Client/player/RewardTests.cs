/*
 * Checks what a claimed reward changes in the player's data, what the player is told, what is
 * uploaded, and how random rewards are drawn. xUnit makes a new instance for each test, so each
 * one starts from the same small database and an empty list of notices. The constructor replaces
 * the game's texts, notices and uploads with recording versions. The tests then claim rewards as
 * JSON, alone or in an array, and compare the database, the notices or the order of uploads with
 * literal values.
 */
using Quorvel.Client;
using Quorvel.Engine;

namespace Quorvel.Tests;

public sealed class RewardTests
{
    /// <summary>
    /// The starting numbers matter for the results below: the money store holds 50, there is one
    /// copperBlue, and scroll3 has two copies with status 0.
    /// </summary>
    private readonly GameState game = new("""
        {"playerInfo":{"money":{"curPoints":0,"maxPoints":50},"gem":0,"arena":{"arenaCoin":0},"king":{"policyItems":{"copperBlue":1,"pearl":0},"equipmentItems":{"obsidian":0},
        "policy":{"dailyLoot":0,"dailyPearlLoot":0},"equipment":{"dailyLoot":0,"dailyObsidianLoot":0},"sceptreGreen":0,"dailySceptreGreenLoot":0,"totalSceptreGreenLoot":0} },
        "scrolls":{"scroll3":{"scrollStatus":0,"lv1Count":2}},"items":{"item5":{"count":0,"getCount":0}}}
        """);

    private readonly Notices notices = new();

    public RewardTests()
    {
        game.lng = new Texts();
        game.sync = new ToldChanges();
        game.u.toastMsgFast = notices;
        game.u.fastToastUI = new SceneObject(new Stage(), "fastToastUI") { Active = false };
    }

    /// <summary>
    /// Each row has a reward, the expected values as path=number pairs, and the expected notice. Of
    /// 80 gold only the 50 that fit are stored and reported. Three blue copper raise dailyLoot by
    /// 75, so 25 each, but pearls and obsidian count one each. A scroll reward adds one copy, from
    /// 2 to 3, whatever its amount.
    /// </summary>
    [Theory]
    [InlineData("""{"type":"money","amount":80}""", "playerInfo.money.curPoints=50", "Gold +50")]
    [InlineData("""{"type":"gem","amount":5}""", "playerInfo.gem=5", "Gem +5")]
    [InlineData("""{"type":"arenaCoin","amount":5}""", "playerInfo.arena.arenaCoin=5", "")]
    [InlineData("""{"type":"policyItem","slotID":"copper","slotQuality":"Blue","slotCount":3}""",
        "playerInfo.king.policyItems.copperBlue=4 playerInfo.king.policy.dailyLoot=75", "QualityBlue - copperName +3")]
    [InlineData("""{"type":"pearl","slotID":"pearl","slotCount":3}""", "playerInfo.king.policyItems.pearl=3 playerInfo.king.policy.dailyPearlLoot=3", "pearlName +3")]
    [InlineData("""{"type":"obsidian","slotID":"obsidian","slotCount":3}""",
        "playerInfo.king.equipmentItems.obsidian=3 playerInfo.king.equipment.dailyObsidianLoot=3", "obsidianName +3")]
    [InlineData("""{"type":"sceptre","slotID":"sceptre","slotQuality":"Green","slotCount":2}""",
        "playerInfo.king.sceptreGreen=2 playerInfo.king.dailySceptreGreenLoot=2 playerInfo.king.totalSceptreGreenLoot=2", "QualityGreen - sceptreName +2")]
    [InlineData("""{"type":"scroll","amount":3,"index":"scroll3"}""", "scrolls.scroll3.lv1Count=3 scrolls.scroll3.scrollStatus=1", "scroll3NameLv.1 +1")]
    [InlineData("""{"type":"item","amount":1,"index":"item5"}""", "items.item5.count=1 items.item5.getCount=1", "item5Name +1")]
    [InlineData("""{"type":"dragon","amount":1}""", "playerInfo.gem=0", "")]
    public void A_claimed_reward_is_stored_and_reported(string reward, string stored, string told)
    {
        // The whole database is compared as text, and in both directions: the unknown type
        // "dragon" must leave it unchanged, and the other types must change it.
        var before = game.d.db.ToString();
        game.claimRewardInXSONArray(new XSONObject($"[{reward}]"), true);

        game.Holds(stored);
        Assert.Equal(reward.Contains("dragon"), before == game.d.db.ToString());
        // There is one notice even if there is nothing to say, as for arena coins. Its coloured
        // part is then empty.
        Assert.Equal([" <color=#1BE800FF>" + told + "</color>"], notices.Told);
        Assert.True(game.u.fastToastUI.Active);
    }

    [Fact]
    public void Rewards_are_uploaded_to_the_server()
    {
        game.claimRewardInXSONArray(new XSONObject("""
            [{"type":"scroll","amount":1,"index":"scroll3"},{"type":"item","amount":1,"index":"item5"},{"type":"arenaCoin","amount":5},{"type":"pearl","slotID":"pearl","slotCount":3}]
            """), false);
        // The uploads come in the order of the rewards. Scrolls and items are sent under their own
        // keys, arena coins and pearls as part of a larger block.
        Assert.Equal("scroll3 item5 ArenaData KingData", game.sync.ToString());
    }

    [Fact]
    public void A_reward_can_be_claimed_without_a_notice()
    {
        // False turns off the notice, but the gain is still logged, even though it is only 5 gems.
        game.claimRewardInXSON(new XSONObject("""{"type":"gem","amount":5}"""), false);
        Assert.Empty(notices.Told);
        Assert.Contains(("GemFromClaimRewardInXSON", "", 5), game.Events);
    }

    [Fact]
    public void Random_resources_are_all_worth_the_same_and_random_gems_have_a_limit()
    {
        game.bm = new BuffManager { i = game };
        game.Stage.Random = new Random(1);
        var drawn = Enumerable.Range(0, 100).Select(_ => game.getRewardResource(1000)).Select(reward => (reward["type"].str, (int)reward["amount"].GetNumber()));
        // Distinct leaves four entries only if each resource has a single amount. Civilization
        // resources count tenfold here: 100 of them stand for 1000.
        Assert.Equal([("civilizationRes", 100), ("material", 1000), ("money", 1000), ("timeSand", 303)], drawn.Distinct().Order());

        // In 500 draws each number from 1 to the limit must occur, and none above it.
        foreach (var (worth, most) in new[] { (100, 1), (1000, 3), (10000, 18) })
            Assert.Equal(Enumerable.Range(1, most), Enumerable.Range(0, 500).Select(_ => (int)game.getRewardGem(worth)["amount"].GetNumber()).Distinct().Order());
    }

    [Fact]
    public void Only_players_with_barracks_get_items_as_random_rewards()
    {
        game.scrollLootCache = new() { ["allCurrentCandidates"] = ["scroll3"] };
        game.itemLootCache = new() { ["allCurrentCandidates"] = ["item5"] };
        game.Stage.Random = new Random(1);
        Assert.Equal(["scroll"], Kinds());

        // Until now the database had no buildings at all, so the item candidate was ignored.
        game.d.db.SetField("buildings", new XSONObject("""{"barrackLv":1}"""));
        Assert.Equal(["item", "scroll"], Kinds());

        // Barracks alone aren't enough: without candidates for items, only scrolls remain.
        game.itemLootCache = [];
        Assert.Equal(["scroll"], Kinds());

        IEnumerable<string> Kinds() => Enumerable.Range(0, 5).SelectMany(_ => game.getScrollItems().list).Select(reward => reward["type"].str).Distinct().Order();
    }

    private sealed class Notices : ToastMsgFast
    {
        public readonly List<string> Told = [];
        public override void toast(string msg) => Told.Add(msg);
    }

    private sealed class Texts : LngManager
    {
        /// <summary>
        /// Names come back as their keys, such as item5Name. The message itself is reduced to its
        /// placeholder, so a notice contains just the reward.
        /// </summary>
        public override string getText(string key) => key == "RewardClaimMsg" ? "[1]" : key;
    }
}
