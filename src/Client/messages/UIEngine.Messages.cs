using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>The mailbox, and what the server announces.</summary>
public partial class UIEngine
{
    [Scene] public SceneObject messageUI, announcementUI;
    [Scene("messageUI")] public CtlMessageUI ctlMessageUI;

    /// <summary>What has happened to the player on a battle map while he was away.</summary>
    internal string getMapNews(XSONObject letter)
    {
        var news = new[] { ("MapCitiesWon", places("won")), ("MapCitiesLost", places("lost")), ("MapSoldiersFallen", letter.Long("fallen") is > 0 and var fallen ? getNumberText(fallen) : "") };
        return text("MsgMapNewsContent").Replace("[1]", string.Join("; ", news.Where(static part => part.Item2 != "").Select(part => text(part.Item1).Replace("[1]", part.Item2))));

        string places(string field) => letter.At(field) is { } list ? string.Join(", ", list.list.Select(place => text(place.str))) : "";
    }

    /// <summary>Tells the player what he has just received without having claimed it, and for what his stores had no room.</summary>
    /// <param name="source">The key of the text that says where it comes from.</param>
    /// <param name="income">The payments for each resource: how much was due, and how much the player really got.</param>
    internal void tellIncome(string source, IEnumerable<(string Resource, long Due, long Booked)> income)
    {
        var resources = income.GroupBy(static payment => payment.Resource).ToList();
        var noRoom = getNoRoomText(resources.Where(static payments => payments.Any(static payment => payment.Booked < payment.Due)).Select(static payments => payments.Key));
        // The banner has room for three amounts.
        var gains = resources.Chunk(3).Select(part => getGainsText([.. part.Select(static payments => (payments.Key, payments.Sum(static payment => payment.Booked)))]));
        foreach (var told in gains.Append(noRoom))
            if (told != "") toast(text(source) + "\n" + told, "green");
    }

    /// <summary>
    /// Announces important news from a letter, so that the player doesn't have to look for it in his mail: a gift of gems, a city that he has won,
    /// the end of a war, what happened on a battle map while he was away, or that a brotherhood doesn't want him.
    /// </summary>
    internal void tellLetter(XSONObject letter)
    {
        switch (letter.Text("msgType"))
        {
            case "RoundEnded": warEndSignal = true; break;
            case "GemGift": toast(text("MsgGemGiftContent").Replace("[1]", letter.Text("gem")), "green"); break;
            case "CityOccupied": celebrate(text("MsgCityOccupiedContent").Replace("[1]", getCityName(letter.Text("ucid"))), "btnWorld", "victory"); break;
            case "BroWarWon": celebrate(text("MsgBroWarWonTitle"), "btnBrotherhood", "success"); break;
            case "BroWarTied" when letter.Text("prize") != "0": celebrate(text("MsgBroWarTiedTitle"), "btnBrotherhood", "success"); break;
            case "MapNews": toast(getMapNews(letter), letter.At("won") is { Count: > 0 } ? "green" : "red"); break;
            case "BroWarLost": toast(text("MsgBroWarLostTitle"), "red", "defeat"); break;
            case "BroLeft": toast(text("BroLeft"), "red"); break;
            case "BroDeclined":
                toast(text("MsgBroDeclinedTitle"), "red");
                Stage.Post(() => ctlBroJoinUI?.appliedBrotherhoods.RemoveField(letter.Text("ubid")));
                break;
        }
    }
}
