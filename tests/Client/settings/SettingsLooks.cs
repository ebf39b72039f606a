/*
 * Lists the looks of the guide and of a few smaller windows for the base class Looks. Each names a
 * window and a state, most with actions that fill in data or press a tab.
 */
using Quorvel.Client;
using Quorvel.Engine;

namespace Quorvel.Tests;

/// <summary>
/// The two looks of "translationUI" differ only in the list: with keys it is "text", without any it
/// is "reward".
/// </summary>
public class SettingsLooks() : Looks(
[
    Page("other"),
    Page("lng"),
    Page("invitation"),
    new("guideUI", "invited", game =>
    {
        game.d.username = "Maximilian von Rot";
        game.d.db["interact"].SetField("invitationCode", "Konstantin der Gr.");
    }, game => game.Press("guideUI/invitationTab")),
    Page("feedback"),
    new("guideUI", "written", game => game.On<InputField>("guideUI/feedback").Value = string.Join('\n', Enumerable.Repeat(game.lng.isArabic ? "أحب اللعبة! متى يأتي الإصدار 2.0 من Quorvel؟" : game.lng.getText("FeedbackHint"), 9)), game => game.Press("guideUI/feedbackTab")),
    Page("council"), Page("honor"), Page("battles"), Page("bro"), Page("inventory"), Page("shield"), Page("playerLv"), Page("buildings"),
    new("switchLoginUI", "empty"),
    new("translationUI", "text", game => game.u.ctlTranslationUI.translationList = new XSONObject("[\"Quote1\",\"Quote2\"]")),
    new("translationUI", "reward", game => game.u.ctlTranslationUI.translationList = XSONObject.arr),
    new("fpsUI", "shown"),
    new("ProtraitMask", "empty", game => game.sharing = true),
])
{
    // The name of a page also leads to its tab, so "lng" presses "guideUI/lngTab".
    private static Look Page(string name) => new("guideUI", name, null, game => game.Press($"guideUI/{name}Tab"));
}
