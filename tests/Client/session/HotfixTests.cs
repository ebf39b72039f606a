/*
 * Checks how correction commands change the game's tables. The first two tests hand one command to
 * hotfix, which finds the value by its dotted key. The third stores a list of commands under
 * gameSettings.hotfix and lets checkHotfix work through it, which can also raise the player's own
 * time sand limit.
 */
using Quorvel.Client;

namespace Quorvel.Tests;

[Collection(ClientTrees.Name)]
public sealed class HotfixTests
{
    private readonly GameState game = new("""
        {"gameSettings":{"constControl":{"GEM_TIME__TIMES":100,"name":"gem","list":5}},"playerInfo":{"timeSand":{"maxPoints":1000}},
        "buildings":{"palaceLv":10},"Buildings":{"Palace":{"lv10":{"maxTimeSand":800}}}}
        """);

    [Theory]
    [InlineData("GEM_TIME__TIMES", "250", "250")]
    [InlineData("GEM_TIME__TIMES", "5000000000", "5000000000")]
    [InlineData("GEM_TIME__TIMES", "true", "true")]
    [InlineData("GEM_TIME__TIMES", "null", "null")]
    [InlineData("name", "\"money\"", "\"money\"")]
    [InlineData("list", "\"[1,2,3]\"", "[1,2,3]")]
    [InlineData("name", "[1]", "\"gem\"")]
    [InlineData("missing", "1", "")]
    public void A_correction_replaces_an_existing_value_unless_the_new_one_is_an_unquoted_list(string name, string value, string after)
    {
        var constants = game.d.db["gameSettings"]["constControl"];
        var node = constants[name];

        game.hotfix(new XSONObject($$"""{"cmd":"dbHotfix","key":"gameSettings.constControl.{{name}}","value":{{value}}}"""));

        // The correction is written into the node that is already there, so references to it keep
        // working. For "missing", both sides are null, and the count of 3 shows that no field was
        // added.
        Assert.Same(node, constants[name]);
        Assert.Equal(after, constants[name]?.ToBSONObject().ToString() ?? "");
        Assert.Equal(3, constants.Count);
    }

    [Fact]
    public void A_correction_can_contain_a_whole_tree_as_escaped_text()
    {
        var command = new XSONObject("""{"cmd":"dbHotfix","key":"gameSettings.constControl.list"}""");
        // The raw string keeps its backslashes, so the value is a text and not a tree. It has to
        // be unescaped and parsed before the path list.a.b can lead to 7.
        command.SetField("value", """{\"a\":{\"b\":7}}""");

        game.hotfix(command);

        Assert.Equal(7, game["gameSettings.constControl.list.a.b"]);
    }

    /// <summary>Only the command "dbHotfix" changes the table. The player's own limit is corrected by any command.</summary>
    [Theory]
    [InlineData(10, "dbHotfix", 90000, 90000)]
    [InlineData(9, "dbHotfix", 1000, 90000)]
    [InlineData(10, "other", 90000, 800)]
    public void A_corrected_time_sand_limit_of_level_10_palaces_applies_only_to_players_with_such_a_palace(int level, string command, long own, long table)
    {
        game.d.db["buildings"].SetField("palaceLv", level);
        game.d.db["gameSettings"].SetField("hotfix", new XSONObject($$"""[{"cmd":"{{command}}","key":"Buildings.Palace.lv10.maxTimeSand","value":90000}]"""));

        game.checkHotfix();

        Assert.Equal((own, table), (game["playerInfo.timeSand.maxPoints"], game["Buildings.Palace.lv10.maxTimeSand"]));
        // The signal is expected in all three cases, even where only the player's limit or only
        // the table changed.
        Assert.True(XSONObject.writeSignals["StrategiesWritable"]);
    }
}
