using Quorvel.Engine;

namespace Quorvel.Tests;

public class SettingsLooks() : Looks(
[
    new("guideUI", "empty"),
    new("guideUI", "written", game => game.On<InputField>("guideUI/feedback").Value = string.Join('\n', Enumerable.Repeat(game.lng.getText("FeedbackHint"), 9))),
]);
