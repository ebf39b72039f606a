namespace Quorvel.Client;

/// <summary>The ends of wars on the battle map. A letter says how the player did. He sees each end once, and is then led to the next war.</summary>
public partial class DataEngine
{
    private const string Seen = "seen";

    /// <summary>How long the end of a war is shown to a player who has won nothing, and how long he is led to the next war after he has seen it.</summary>
    private const long FreshWar = 10 * Minute;

    private long nextWarUntil;

    /// <summary>Whether a letter is about a war's end and opens a window. If the player has won nothing, it does so only for a few minutes.</summary>
    internal bool opensWindow(XSONObject mail) =>
        mail.Text("msgType") == "RoundEnded" && (mail.Text("rank") == "1" || mail.HasField("rewards") || mail.Long("timeStamp") > d.serverTime - FreshWar);

    /// <summary>The letter about a war whose end the player hasn't seen, or null.</summary>
    internal XSONObject unseenWar => messages.list.FirstOrDefault(mail => opensWindow(mail) && !mail.Flag(Seen) && !mail.Flag("rewardClaimed"));

    /// <summary>
    /// Notes that the player has seen a war's end. If there is a prize, it waits in the mail until he claims it. If there is none, his other devices
    /// don't show him this end again.
    /// </summary>
    internal void seeWarEnd(XSONObject mail)
    {
        nextWarUntil = d.serverTime + FreshWar;
        if (mail.Flag("rewardClaimed")) return;
        mail.SetField(Seen, true);
        if (mail.HasField("rewards")) u.ctlNoticeSystem.newMsgReceieved = true;
        else settleMessage(mail.Text("umid"));
        syncLocalDB();
    }

    /// <summary>Stops leading the player to the next war: he has seen the list of open wars.</summary>
    internal void forgetNextWar() => nextWarUntil = 0;

    /// <summary>
    /// The war to which the player is led for a few minutes after the last one: a long war whose armies he can match, or otherwise a quick war. He hasn't
    /// entered it yet, and can pay for it. Null after these minutes, without such a war, or if he has no soldiers.
    /// </summary>
    internal XSONObject nextWar
    {
        get
        {
            if (d.serverTime >= nextWarUntil || !hasArmy()) return null;
            var open = u.ctlRTSEntranceUI.arenaList.list.Where(arena => !u.ctlRTSEntranceUI.playerArenas.HasField(arena.Text("uaid")) && new ArenaTerms(this, arena.Text("arenaType")).isMet
                && (arena.Text("arenaType") == "Match" || !isOutmatched(arena)));
            return open.MinBy(static arena => arena.Text("arenaType") == "Match");
        }
    }
}
