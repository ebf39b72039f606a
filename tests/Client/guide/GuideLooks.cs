/*
 * Lists the looks of the tutorial's pages and the guide's notices for the base class. Each entry
 * pairs a function that changes the player's data with one that brings up the page or notice and
 * advances one frame.
 */
using Quorvel.Client;
using Quorvel.Engine;

namespace Quorvel.Tests;

public class GuideLooks() : Looks(
[
    .. from page in new[] { 1, 3, 6, 8 } select new Look("tutorialUI", "page" + page, NoPalace, game => Turn(game, page)),
    .. from notice in new[] { "n1", "n5", "n8", "n20", "n22", "n24", "n40" } select new Look("noticeUI", notice, Newcomer, game => Show(game, notice)),
])
{
    private static void NoPalace(DataEngine game)
    {
        game.d.db["buildings"].SetField("palaceNr", 0);
        game.d.db["playerInfo"].SetField("tutorialFinished", false);
    }

    private static void Turn(DataEngine game, int page)
    {
        // The count starts at page 1, so page 3 takes two turns and page 1 none.
        for (var at = 1; at < page; at++) game.u.tutorialUI.Get<CtlTutorialUI>().nextTutorial();
        game.Stage.Advance(Clock.FrameLength);
    }

    private static void Newcomer(DataEngine game)
    {
        // With no notice finished and an account created just now, the player counts as a
        // newcomer.
        game.d.db["playerInfo"].Set(("notice", new XSONObject("{}")), ("tutorialFinished", true), ("createTime", game.d.serverTime));
        game.d.db["tasks"]["task1"].SetField("assigned", 1);
    }

    private static void Show(DataEngine game, string notice)
    {
        game.u.ctlNoticeUI.startNotice(notice);
        game.Stage.Advance(Clock.FrameLength);
    }
}
