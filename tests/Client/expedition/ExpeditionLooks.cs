/*
 * Lists the situations in which the expedition's windows are shown, each with a window, a label
 * and a callback that prepares the game's data. Some have a second callback that works on the
 * window's own objects. Meet sets up ten opponents and an army, and Run builds on it to add a
 * started expedition with finished fights.
 */
using Quorvel.Client;

namespace Quorvel.Tests;

public class ExpeditionLooks() : Looks(
[
    new("battleEntranceUI", "expedition later", game =>
    {
        game.d.db["buildings"].SetField("palaceLv", 5);
        game.d.db["playerInfo"]["expedition"].SetField("nextAvailable", game.d.serverTime + 50_000_000);
    }),
    new("expeditionUI", "no army", game => Meet(game, 0)),
    new("expeditionUI", "ready", game => Meet(game, 400)),
    new("expeditionUI", "fighting", game => Run(game, 3, 2), game => game.u.expeditionUI.Get<CtlExpeditionUI>().enemyItemList[1].battleUntil = game.d.serverTime + 4_000),
    new("expeditionUI", "beaten", game => Run(game, 3, 1, 0)),
    new("expeditionUI", "beaten, poor", game =>
    {
        Run(game, 0);
        game.d.db["playerInfo"].SetField("gem", 0);
    }),
    new("expeditionTrainUI", "ready", game => Meet(game, 40)),
    new("expeditionTrainUI", "poor", game =>
    {
        Meet(game, 40);
        game.d.db["playerInfo"]["money"].SetField("curPoints", 0);
    }, game => game.Press("expeditionTrainUI/lightInfantryRow/sliderItem")),
])
{
    private static void Meet(DataEngine game, int soldiers)
    {
        game.MeetOpponents();
        var rival = game.playerMatchList["rival"];
        // The name of this nation is one of the longest.
        rival["playerInfo"].SetField("nation", "AG");
        game.expeditionOppList = XSONObject.obj;
        // Each opponent gets its own copy, so that a change to one doesn't show up in the others.
        for (var place = 0; place < 10; place++) game.expeditionOppList.AddField("opponent" + place, rival.deepClone());
        foreach (var type in Names.Units) game.d.db["playerInfo"]["expedition"]["units"][type].SetField("own", soldiers);
    }

    // Takes the stars of each fight in order and needs at least one number, because the last one
    // is read to tell a defeat.
    private static void Run(DataEngine game, params int[] stars)
    {
        Meet(game, 400);
        game.startExpedition();
        // The reset follows the start, so the expedition begins with 400 soldiers of each type
        // even if it ends in defeat.
        if (stars[^1] == 0) game.resetExpeditionUnits();
        // The share destroyed grows with the stars: 0 gives 12 and 3 gives 99. Only fights with
        // one star count as claimed.
        foreach (var won in stars) game.d.db["playerInfo"]["expedition"]["run"]["fights"].Add(XSONObject.obj.With(("stars", won), ("destroyed", 12 + 29 * won), ("claimed", won == 1)));
    }
}
