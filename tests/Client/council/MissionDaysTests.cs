using Quorvel.Client;

namespace Quorvel.Tests;

public sealed class MissionDaysTests : PlayedGame
{
    private const long Day = 86_400_000;

    public MissionDaysTests()
    {
        client.Until(() => game.getCouncilMissionStatus(4), 30);
        server.Credit(game.d.uuid, "pvp", 1000);
    }

    [Fact]
    public void Each_run_of_a_mission_pays_its_stage_rewards_and_its_final_prize_only_once()
    {
        player["money"].SetField("maxPoints", 500_000);
        player["material"].SetField("maxPoints", 500_000);
        for (var battle = 0; battle < 80; battle++) game.miss.battle("pvp");
        client.UI.switchToMission();
        client.Advance(1);
        client.Until(() => client.Text("missionUI/playerMission/missionPoints") == "800", 5);
        var (gems, material) = (player.Long("gem"), Stock("material"));
        client.Click("missionUI/playerMission/claimButton");
        client.Click(client.Find("missionUI/playerMission/claimButton").ScreenPoint());
        Assert.Equal((gems + 25, material + 50_000), (player.Long("gem"), Stock("material")));

        // The player is in first place, and the list shows his prize.
        client.Click("missionUI/rankTab");
        client.Until(() => client.Shows("missionUI/rankPlayerList/Rank"), 15);
        Assert.Equal((game.d.username, "60"), (client.Text("missionUI/rankPlayerList/PlayerName"), client.Text("missionUI/rankPlayerList/rewardNr")));
        client.Press(Engine.Key.Escape);
        LogInAgain();
        Assert.Equal((800, false, gems + 25), (game.getMissionPoints(4), game.isMissionClaimable(4), player.Long("gem")));

        server.Now += Day;
        client.Until(() => game.getAllMessages().list.Any(message => message.Text("msgType") == "SoloMission"), 100);
        var prize = game.getAllMessages().list.Single(message => message.Text("msgType") == "SoloMission");
        Assert.Equal(("1", 60), (prize.Text("rank"), prize.Int("rewards", "gem")));

        // Three days after the mission's start, its next run begins.
        server.Now += 2 * Day;
        client.Until(() => game.d.db.Int("missions", "policy4", "funcNum") == 2, 100);
        Assert.Equal((0, 38), (game.getMissionPoints(4), game.getMissionPhase3RewardNr(4)));
        for (var battle = 0; battle < 40; battle++) game.miss.battle("pvp");
        Assert.True(game.isMissionClaimable(4));
    }

    [Fact]
    public void Points_are_sent_again_after_the_game_was_killed_and_count_only_once()
    {
        // The game is killed before the server has heard of the points.
        game.miss.battle("pvp");
        game.d.writeChanges();
        KillAndStart();
        client.Until(() => Counted() == 10, 30);

        // The game is killed before the device knows that the server has counted the points.
        game.miss.battle("pvp");
        game.d.writeChanges();
        client.Until(() => Counted() == 20, 30);
        KillAndStart();
        client.Until(() => player["orders"].Count == 0, 30);
        Assert.Equal((20, 20), (Counted(), game.getMissionPoints(4)));

        // The game is killed, and isn't started again for three days. By then, the next run has begun, in which the old points don't count.
        game.miss.battle("pvp");
        game.d.writeChanges();
        KillAndStart(after: 3 * Day + 60_000);
        client.Until(() => player["orders"].Count == 0, 30);
        Assert.Equal((2, 0), (game.d.db.Int("missions", "policy4", "funcNum"), Counted()));

        long Counted() => server.World.Do(() => server.World.Missions.Points("player", game.d.uuid));
    }

    /// <summary>
    /// The points for a battle are reported to the server in an order, which stays in the player's record until the server has answered it. The
    /// record can't hold hundreds of orders, so the points for several battles share one.
    /// </summary>
    [Fact]
    public void Battles_fought_while_the_servers_disk_is_full_count_as_soon_as_the_disk_has_space_again()
    {
        const int Deeds = 400;
        for (var deed = 0; deed < Deeds; deed++)
        {
            // The disk becomes full while orders are being sent and answered.
            server.DiskIsFull = deed >= 50;
            game.miss.battle("pvp");
            client.Advance(deed < 60 ? 0.1 : deed % 100 == 0 ? 5 : 0);
        }
        server.DiskIsFull = false;
        client.Until(() => player["orders"].Count == 0, 60);
        Assert.Equal((10 * Deeds, 10 * Deeds), (server.World.Do(() => (int)server.World.Missions.Points("player", game.d.uuid)), game.getMissionPoints(4)));
    }

    /// <summary>The message with a nation's prize comes from the player's own device, not from the server, so the device has to upload it.</summary>
    [Fact]
    public void The_prize_for_a_nations_victory_is_still_there_after_a_new_log_in()
    {
        Announce(game.getPlayerNation(), "victory");
        client.Until(() => Prizes() == 1, 100);
        client.Advance(130);
        // Before the player logs in again, another nation wins the next run.
        Announce("XX", "");
        LogInAgain();
        client.Until(() => Prizes() == 1, 100);
        client.UI.setPopupUI(client.UI.messageUI, "");
        client.Advance(1);
        client.Click("messageUI/mailTab");
        var gems = player.Long("gem");
        client.Click("messageUI/messageList/claimButton");
        Assert.Equal(gems + 20, player.Long("gem"));
        client.Press(Engine.Key.Escape);
        client.Advance(130);
        LogInAgain();
        client.Advance(5);
        Assert.Equal((gems + 20, 0), (player.Long("gem"), Prizes()));

        void Announce(string winner, string token) => server.Change("council", "", council =>
        {
            council["current"]["policies"]["nationMission"].Set(("1", winner), (game.getPlayerNation() + "Token", token));
            council.SetField("version", council["version"].n + 1);
        });
    }

    [Fact]
    public void A_guest_who_chooses_the_winning_nation_shares_only_in_its_later_victories()
    {
        Win("first");
        game.bindAccount("anna", "secret", "", "DE", 1, 2);
        client.Until(() => game.getPlayerNation() == "DE", 30);
        client.Advance(1);
        Assert.Equal(0, Prizes());
        Win("second");
        client.Until(() => Prizes() == 1, 5);

        void Win(string token)
        {
            server.Change("council", "", council =>
            {
                council["current"]["policies"]["nationMission"].Set(("1", "DE"), ("DEToken", token));
                council.SetField("version", council["version"].n + 1);
            });
            client.Until(() => game.d.db.Text("councils", "current", "policies", "nationMission", "DEToken") == token, 100);
        }
    }

    private int Prizes() => game.getAllMessages().list.Count(message => message.Text("msgType") == "NationMission");
}
