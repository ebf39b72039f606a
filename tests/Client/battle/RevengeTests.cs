/*
 * Plays revenge against a running test server. The constructor builds up the player's city and
 * lets a guest raid it twice. Opening the battle screen for a raid clears that raid's canRevenge
 * flag; leaving without an attack must bring the flag back, while an attack uses it up for good.
 * Show opens the screen, Avenge calls it and then attacks, and CanAvenge reads the flags.
 */
using Quorvel.Client;

namespace Quorvel.Tests;

/// <summary>Somebody has raided the player's city twice, and each raid can be avenged once.</summary>
public sealed class RevengeTests : PlayedGame
{
    private readonly Device raider;

    public RevengeTests()
    {
        Grow(palace: 2, barrack: 3, soldiers: 400);
        raider = server.Guest();
        // The raider has a single soldier with 1 attack and 1 health, so the raids produce reports
        // but hardly weaken the city.
        server.Arm(raider, """
            "units":{"heavyInfantry":{"own":1,"unitPhase":1,"atk":1,"health":1,"atkSpeed":100,"atkAccuracy":50}}
            """);
        for (var raid = 0; raid < 2; raid++) Assert.NotNull(server.Fight(raider, game.d.uuid, "normal"));
        // Both reports must have arrived and no command may be pending before a test begins, since
        // the tests address the raids by index.
        client.Until(() => game.getAllDefenseReports().Count == 2 && game.r.cmds.Count == 0, 60);
    }

    private bool[] CanAvenge => [.. game.getAllDefenseReports().list.Select(static report => report.Flag("canRevenge"))];

    /// <summary>In each case, the battle screen already shows the raider when the game ends or the player turns to something else.</summary>
    [Theory, InlineData("kills the game"), InlineData("quits the game"), InlineData("opens the report of the other raid"), InlineData("opens the gem shop")]
    public void A_player_who_opens_the_battle_screen_but_doesnt_attack_can_still_take_revenge(string how)
    {
        Show(0);
        Assert.Equal([false, true], CanAvenge);
        switch (how)
        {
            // The game gets no chance to close the battle screen here, so the flag has to be
            // restored after the new start.
            case "kills the game":
                client.Advance(8);
                KillAndStart();
                break;
            case "quits the game":
                Return();
                break;
            case "opens the report of the other raid":
                // The other report is opened through the toast about a battle, a way out that
                // doesn't use the screen's own close button.
                client.UI.tellBattle("Raided", 0, game.getDefenseReportByIndex(1).Text("urid"));
                client.Until(() => client.UI.toastMsg.shownReport is not null, 20);
                client.Click("toaster/toasterBack");
                Assert.True(client.Shows("defenseReportUI"));
                break;
            default:
                client.UI.setPopupUI(client.Find("shopEntranceUI"), "");
                client.UI.setPopupUI(client.UI.messageUI, "");
                break;
        }
        Assert.Equal([true, true], CanAvenge);
        // The flag alone isn't enough: the battle screen must really open for the same raid again.
        Show(0);
    }

    [Theory, InlineData(0), InlineData(1)]
    public void Each_raid_is_avenged_separately(int first)
    {
        Avenge(first);
        // After raid 0 is avenged this is [false, true], after raid 1 [true, false].
        bool[] left = [first != 0, first != 1];
        Assert.Equal(left, CanAvenge);
        // Logging in again checks that the used revenge outlasts the session.
        LogInAgain();
        Assert.Equal(left, CanAvenge);
        Avenge(1 - first);
        Assert.Equal([false, false], CanAvenge);
    }

    private void Avenge(int raid)
    {
        // A battle from an earlier revenge must be over before the next screen is opened.
        client.Until(() => !client.UI.isMatchBattling(), 30);
        Show(raid);
        client.Click("battleUI/tsAttackButton");
        // Reports are appended, so the old count is also the index of the new one: with 1 report
        // before, the new one is at index 1. Waiting for "handled" makes sure that the battle has
        // been fully processed.
        var fought = game.getAllAttackReports().Count;
        client.Until(() => game.getAllAttackReports().Count == fought + 1 && game.getAttackReportByIndex(fought).Flag("handled"), 60);
    }

    /// <summary>Presses the revenge button next to a raid.</summary>
    private void Show(int raid)
    {
        CloseScreen();
        client.UI.setPopupUI(client.UI.messageUI, "");
        client.Advance(0.1);
        client.Click("messageUI/defenseTab");
        // The rows run from newest to oldest, so raid 0 is in row 1 and raid 1 in row 0.
        client.Click(client.UI.ctlMessageUI.defenseReportItemList[1 - raid].revengeButton.ScreenPoint());
        client.Until(() => client.Shows("battleUI/tsAttackButton") && !client.UI.waiting, 30);
    }
}
