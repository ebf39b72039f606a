/*
 * Shows the screens for a player without a brotherhood, where he joins one or founds his own. Each
 * entry leaves the brotherhood before the screen opens, and most then fill in the open screen.
 * List passes invented brotherhoods to the callback for the server's reply: "waiting" gets no such
 * reply, "nobody here" a successful but empty one.
 */
using Quorvel.Client;
using Quorvel.Engine;

namespace Quorvel.Tests;

public class BrotherhoodEntryLooks() : Looks(
[
    new("broInitUI", "waiting", Leave),
    new("broInitUI", "nobody here", Leave, game => List(game, 0)),
    new("broJoinUI", "open", Leave, game => List(game, 12)),
    new("broJoinUI", "applied", Leave, game =>
    {
        List(game, 3);
        /// <summary>
        /// These ids must match the "b" + index that List gives out. The third row, b2, stays
        /// without an application.
        /// </summary>
        foreach (var id in new[] { "b0", "b1" }) game.u.ctlBroJoinUI.appliedBrotherhoods.SetField(id, 1);
    }),
    new("broCreateUI", "empty", Leave, game => game.Press("broInitUI/createTab")),
    new("broCreateUI", "written", Leave, game =>
    {
        game.Press("broInitUI/createTab");
        game.On<InputField>("broCreateUI/BroName").Value = "Keepers of the Lan";
        game.On<InputField>("broCreateUI/BroDesc").Value = "We fight each evening, and help newcomers with soldiers and good advice. Come and join us, friends!";
    }),
    new("broCreateUI", "written in wide letters", Leave, game =>
    {
        game.Press("broInitUI/createTab");
        // As long as the Latin name above, 18 characters, but in wider letters.
        game.On<InputField>("broCreateUI/BroName").Value = "夜の見張り団は南の勇敢なふくろうたち";
    }),
    new("broCreateUI", "too expensive", game =>
    {
        Leave(game);
        game.d.db["playerInfo"]["material"].SetField("curPoints", 1250);
    }, game => game.Press("broInitUI/createTab")),
])
{
    private static void Leave(DataEngine game) => game.leaveBrotherhood();

    private static void List(DataEngine game, int count)
    {
        var found = BSONObject.arr;
        // Values follow from the index, so each run looks the same: index 2 is full with 30 of 30
        // members, index 11 has 13 members and 2660 medals.
        for (var at = 0; at < count; at++)
            found.Add(Row.Of(
                ("ubid", "b" + at), ("brotherhoodName", ((string[])["Washington Guard", "Wölfe des Nordens", "東京", "Keepers of the Lan", "فرسان الصحراء"])[at % 5]), ("brotherhoodNation", ((string[])["US", "DE", "JP", "FR", "SA"])[at % 5]),
                ("brotherhoodIcon", "bro" + (at + 1)), ("president", ((string[])["Konstantin", "Großmütterchen Ilse", "花子"])[at % 3]), ("gloryMedals", 13_110 - at * 950), ("currentMember", at == 2 ? 30 : 24 - at), ("maxMember", 30)));
        game.brotherhoodGetListCallback(Row.Of(("request", "success"), ("brotherhoodData", found)));
    }
}
