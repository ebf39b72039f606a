/*
 * Lists the states in which the main screen and its toasters are to be looked at, and hands them
 * to the Looks base class. A look names a screen, may carry a label, and prepares its state
 * through callbacks that get the game: they write to the database, start a battle or set interface
 * objects directly. Where the picture needs an animation under way, a callback steps the stage
 * with the Run that takes seconds; the other Run fills a toaster's strip.
 */
using Quorvel.Client;
using Quorvel.Engine;

namespace Quorvel.Tests;

/// <summary>
/// The countdowns stop just below a change of unit: 2 * 86_400 - 1 = 172,799 s is one second short
/// of two days, 86,399 s of one day, 3599 s of one hour. The shield's 359,999,000 ms come to 99 h
/// 59 min 59 s.
/// </summary>
public class MainLooks() : Looks(
[
    new("mainUI", "city"),
    .. from seconds in new[] { 2 * 86_400 - 1, 86_399, 3599 } select new Look("mainUI", $"election in {seconds} s", game => game.d.db["councils"].SetField("nextElection", game.d.serverTime + seconds * 1000L)),
    .. from honor in new[] { 6, 9 } select new Look("mainUI", $"honor {honor}", game => game.d.db["battles"].SetField("gloryMedals", game.d.db["gameSettings"]["honorControl"]["group" + honor].Int("min"))),
    new("mainUI", "longest quest", null, game => game.u.ctlNormal.guideTitleText.Value =
        game.lng.mgr.Where(static text => text.Key.StartsWith("task") && text.Key.EndsWith("Name")).MaxBy(static text => text.Value.Length).Value),
    new("mainUI", "shielded", game => game.d.db["battles"].SetField("protectUntil", game.d.serverTime + 359_999_000)),
    new("mainUI", "battle", game =>
    {
        game.RunBattle(0, 0);
        game.u.ctlNoticeSystem.msgButtonNoticeObj.Active = game.u.ctlNoticeSystem.chatNoticeObj.Active = true;
    }, static game => Run(game, 1.7)),
    new("mainUI", "battle, middle", static game => game.RunBattle(0.5f, 2)),
    new("mainUI", "battle, won", static game => game.RunBattle(0.95f, 0)),
    new("mainUI", "battle, lost", static game => game.RunBattle(0.95f, 1)),
    new("mainUI", "battle of all soldiers", static game =>
    {
        var running = game.RunBattle(0.5f, 0);
        // Changes the battle that RunBattle returned, so it must come after that call.
        foreach (var army in new[] { "attackerUnits", "defenderUnits" }) running[army]["airForce"].SetField("own", 12);
    }),
    .. from resource in new[] { "money", "material", "timesand", "civilization" }
       select new Look("mainUI", resource, game => game.Stage.Screens.Find($"mainUI/{resource}Detail").Active = true),
    new("bcToaster", "news", game => Run(game.u.bcToasterContainer, game.lng.getText("ClientVersionError"))),
    new("helpToaster", "hint", game => Run(game.u.helpToasterContainer, game.lng.getText("ClientVersionError"))),
    new("chatToaster", "message", game =>
    {
        game.u.chatToasterNation.Get<Image>().SpriteName = "GR";
        game.u.chatToasterPlayer.Get<Text>().Value = "Konstantin";
        game.u.chatToasterContent.Get<Text>().Value = game.lng.getText("RegPwdIllegal");
    }),
    .. from sign in new[] { "won3", "btnLost", "btnKing", "Honor5" } select new Look("mainUI", "moment " + sign, null, game =>
    {
        game.u.ctlMoment.Begin(sign, "success", sign != "btnLost");
        Run(game, 0.5);
    }),
    new("mainUI", "flight", null, game =>
    {
        game.u.flyGoods(game.u.palaceObj, "money", "material", "timeSand", "civilizationRes", "gem", "honor");
        // Stops while the goods are still on their way.
        Run(game, 0.8);
    }),
])
{
    // Steps in whole frames, so a remainder shorter than a frame still costs a full one. Zero or
    // less advances nothing.
    private static void Run(DataEngine game, double seconds)
    {
        for (; seconds > 0; seconds -= Clock.FrameLength) game.Stage.Advance(Clock.FrameLength);
    }

    private static void Run(SceneObject strip, string text)
    {
        (strip.Get<TextAutoPlay2>().scrollTimeLeft, strip.Get<TextAutoPlay2>().speed) = (9, 700);
        strip.GetInChildren<Text>().Value = text;
    }
}
