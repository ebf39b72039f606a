using System.Globalization;

namespace Quorvel.Client;

/// <summary>
/// All players of the three best nations in a mission get a reward by mail. Each result of a mission has a new token, by which the game knows
/// whether it has already rewarded the player.
/// </summary>
public partial class DataEngine
{
    private static readonly string[] nationPlaces = ["1", "2", "3"], nationPrizes = ["1ST", "2ND", "3RD"];

    // The player's nation, and the name of the field that holds this nation's token in a result. The name is kept because each frame needs it.
    private string tokenNation, tokenField;

    /// <summary>The token of the last result that rewarded the player.</summary>
    public virtual string getPlayerNationToken()
    {
        if (!player.HasField("activeNationToken")) player.SetField("activeNationToken", "");
        return player.Text("activeNationToken");
    }

    /// <summary>Called in each frame. Rewards the player if his nation is among the three best in a new result.</summary>
    public virtual void checkNationMissionReward()
    {
        if (d.db.At("councils", "current", "policies", "nationMission") is not { } result || player.Text("nation") is not { Length: > 0 } nation) return;
        var place = 0;
        while (place < nationPlaces.Length && result.Text(nationPlaces[place]) != nation) place++;
        if (place == nationPlaces.Length) return;
        if (tokenNation != nation) (tokenNation, tokenField) = (nation, nation + "Token");
        var token = result.Text(tokenField);
        if (token == "" || token == getPlayerNationToken() || d.db.At("interact", "messages") is not { } mailbox) return;

        player.SetField("activeNationToken", token);
        var amount = Round.ToInt(getMissionRewardRatio(14) * getConstInt("MISSION_NATION_" + nationPrizes[place]));
        var told = lng.getText("NationMission" + nationPrizes[place].ToLowerInvariant()).Replace("[1]", u.getRedText(u.getCountryFullName(nation)));
        var message = XSONObject.obj.With(
            ("msgType", "NationMission"), ("timeStamp", d.serverTime), ("umid", d.serverTime.ToString(CultureInfo.InvariantCulture)), ("msg", told), ("status", 0),
            ("confirmReceieved", true), ("rewardClaimed", false), ("title", lng.getText("NationMissionLine")),
            ("rewards", XSONObject.obj.With((getConstStr("MISSION_NATION_REWARD"), amount))));
        if (allowDebug) xDebug.Log($" new msg {message.ToLogString()}");
        u.ctlNoticeSystem?.newMsgReceieved = true;
        mailbox.Add(message);
        u.toast(UIEngine.withoutColors(told), "green");
        analysisEvent("MissionRewardNationGem", "", "", amount);
        syncLocalDB();
    }

    /// <summary>
    /// The message with the last prize, or null if the player has none to claim. The message doesn't come from the server but from this
    /// device, so it has to be uploaded for the player's other devices.
    /// </summary>
    public XSONObject getWaitingNationPrize() =>
        d.db.At("interact", "messages")?.list.LastOrDefault(message => message.Text("msgType") == "NationMission") is { } last && !last.Flag("rewardClaimed") ? last : null;
}
