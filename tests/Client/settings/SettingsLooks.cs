using Quorvel.Engine;

namespace Quorvel.Tests;

public class SettingsLooks() : Looks(
[
    new("guideUI", "empty"),
    new("guideUI", "written", game => game.On<InputField>("guideUI/feedback").Value = string.Join('\n', Enumerable.Repeat(game.lng.isArabic ? "أحب اللعبة! متى يأتي الإصدار 2.0 من Quorvel؟" : game.lng.getText("FeedbackHint"), 9))),
]);
