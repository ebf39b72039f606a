/*
 * Chooses the words for a message's row; manualUpdate calls Told and shows the pair it returns.
 * Told picks a language key by "msgType" and collects the fields that belong in the text. Texts
 * looks up the title and the content under that key, and Content puts the values into the numbered
 * slots.
 */
namespace Quorvel.Client;

/// <summary>The title and the text of each type of message.</summary>
public partial class CtlMessageItem
{
    private (string Title, string Content) Told(XSONObject message)
    {
        var type = message.Text("msgType");
        switch (type)
        {
            case "AcceptInvitation" or "InvitePlayer":
                // The type is part of the key: "InvitePlayer" reads "MsgInvitePlayerTitle" and
                // "MsgInvitePlayerContent". An empty friend's name is replaced by a general word.
                return Texts("Msg" + type, message.Text("friend") is { Length: > 0 } friend ? friend : i.lng.getText("SomeFriend"));
            case "PromoteToOfficer" or "PromoteToLeader" or "BroJoined" or "CouncilLed" or "LesserCopy":
                return Texts("Msg" + type);
            case "BroLeft" or "BroDeclined":
                return Texts("Msg" + type, message.Text("brotherhood"));
            case "BroNewLeader":
                return (i.lng.getText("Brotherhood"), Content(type, message.Text("leader")));
            // Must stay above the general war case, which also matches "BroWarTied". Ties with any
            // other prize go on to that case.
            case "BroWarTied" when message.Text("prize") == "0":
                return (i.lng.getText("MsgBroWarTiedTitle"), Content(message.Flag("enemyGone") ? "BroWarEnemyGone" : "BroWarNoPoints", message.Text("enemy")));
            case "BroWarBegun" or "BroWarWon" or "BroWarLost" or "BroWarTied":
                return Texts("Msg" + type, message.Text("enemy"), Number("prize"), Number("honor"));
            case "SoloMission":
                return Texts("Msg" + type, message.Text("rank"));
            case "BroMission":
                return Texts("Msg" + type, message.Text("rank"), Number("moneyRewards"), Number("materialRewards"));
            case "GemGift":
                return Texts("Msg" + type, message.Text("gem"));
            case "PutBack":
                return Texts("Msg" + type, u.getMomentText(message.Long("to")));
            case "ArenaPassed":
                return Texts("Msg" + type, message.Text("names"), message.Text("rank"));
            case "RoundEnded":
                var place = Content(UIEngine.getWarEndKey(message), message.Text("rank"));
                return (i.lng.getText("MsgRoundEndedTitle"), u.getWarNote(message) is { Length: > 0 } note ? $"{place}\n{u.getGreenText(note)}" : place);
            case "MapNews":
                return (i.lng.getText("MsgMapNewsTitle"), u.getMapNews(message));
            case "CityOccupied" or "CityTooLate":
                return Texts("Msg" + type, u.getCityName(message.Text("ucid")));
            case "CitiesLost":
                return Texts("Msg" + type, string.Join(", ", message["cities"].list.Select(city => u.getCityName(city.str))));
            case "CityRankRewards":
                // These keys have no "Msg" in front. Without rewards, both title and text come
                // from "CityFoughtInVain". The optional sentences below are then added to the text
                // in order.
                var (share, thanks) = Texts(message.HasField("rewards") ? type : "CityFoughtInVain", u.getCityName(message.Text("ucid")));
                // The slot is filled here and not by Content, so this number doesn't pass through
                // getGreenText.
                if (message.HasField("soldiersFallen")) thanks += " " + i.lng.getText("CitySoldiersFallen").Replace("[1]", Number("soldiersFallen"));
                // The field's presence is tested first, because a value other than 1 also has a
                // meaning: the city has held.
                if (message.HasField("fallen")) thanks += "\n" + i.lng.getText(message.Int("fallen") == 1 ? "CityHasFallen" : "CityHasHeld");
                return (share, message.At("garrison") is { } garrison ? $"{thanks} {u.getGarrisonText(garrison)}" : thanks);
            case "BroCityRewards":
                return Texts(type, message.Text("winnerName"), u.getCityName(message.Text("ucid")));
            case "NationMission":
                return (message.Text("title"), message.Text("msg"));
            default:
                // A type without a case still gets a row, with the title and content that the
                // message itself brings.
                xDebug.Log("unknown message type " + type);
                return (message.Text("title"), message.Text("content"));
        }

        // Accepts a number or a string of digits, and formats both alike. Other text is returned
        // unchanged.
        string Number(string field) =>
            message[field] is { IsNumber: true } ? u.getNumberText(message.Long(field))
            : long.TryParse(message.Text(field), out var number) ? u.getNumberText(number)
            : message.Text(field);
    }

    /// <summary>
    /// Only the content receives the values; a slot in a title would stay visible.
    /// </summary>
    private (string, string) Texts(string key, params ReadOnlySpan<string> values) => (i.lng.getText(key + "Title"), Content(key + "Content", values));

    /// <summary>
    /// The first value fills "[1]", the second "[2]", wherever they occur. A slot without a value
    /// stays in the text, and a value without a slot is dropped.
    /// </summary>
    private string Content(string key, params ReadOnlySpan<string> values)
    {
        var content = i.lng.getText(key);
        // "[2]" is replaced before "[1]", because the value for "[1]" may be a name that contains "[2]".
        for (var at = values.Length; at > 0; at--) content = content.Replace($"[{at}]", u.getGreenText(u.getTypedText(values[at - 1])));
        return content;
    }
}
