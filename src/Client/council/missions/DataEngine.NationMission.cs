using System.Globalization;

namespace Quorvel.Client;

/// <summary>All players of the three best nations in a mission get a reward by mail.</summary>
public partial class DataEngine
{
    private static readonly string[] nationPlaces = ["1", "2", "3"], nationPrizes = ["1ST", "2ND", "3RD"];

    // The name of the field with the nation's token, kept because it is needed in each frame.
    private string tokenNation, tokenField;

    /// <summary>The token of the last result that rewarded the player.</summary>
    public virtual string getPlayerNationToken()
    {
        if (!player.HasField("activeNationToken")) player.SetField("activeNationToken", "");
        return player.Text("activeNationToken");
    }

    /// <summary>Called in each frame. A result is recognized by its token, and rewards the player only once.</summary>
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
        u.toast(told, "green");
        analysisEvent("MissionRewardNationGem", "", "", amount);
        syncLocalDB();
    }

    /// <summary>
    /// The message with the last prize while the player hasn't claimed it, or null. This device has written the message itself, so it has
    /// to be uploaded for the player's other devices.
    /// </summary>
    public XSONObject getWaitingNationPrize() =>
        d.db.At("interact", "messages")?.list.LastOrDefault(message => message.Text("msgType") == "NationMission") is { } last && !last.Flag("rewardClaimed") ? last : null;
}
