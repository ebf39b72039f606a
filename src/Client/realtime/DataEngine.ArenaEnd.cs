namespace Quorvel.Client;

/// <summary>Wars on the battle map that have ended. A mail says how: the player sees each end once, and is then led to the next war.</summary>
public partial class DataEngine
{
    private const string Seen = "seen";

    /// <summary>How long a war's end matters, however it went.</summary>
    private const long FreshWar = 10 * Minute;

    private long nextWarUntil;

    /// <summary>The war's end opens a window of its own. For a place that has won nothing, it does so only as long as it's news.</summary>
    internal bool opensWindow(XSONObject mail) =>
        mail.Text("msgType") == "RoundEnded" && (mail.Text("rank") == "1" || mail.HasField("rewards") || mail.Long("timeStamp") > d.serverTime - FreshWar);

    /// <summary>The mail of a war whose end the player hasn't seen, or null.</summary>
    internal XSONObject unseenWar => messages.list.FirstOrDefault(mail => opensWindow(mail) && !mail.Flag(Seen) && !mail.Flag("rewardClaimed"));

    /// <summary>The prize waits in the mail until the player claims it. Without a prize, no other device shows the end of that war again.</summary>
    internal void seeWarEnd(XSONObject mail)
    {
        nextWarUntil = d.serverTime + FreshWar;
        if (mail.Flag("rewardClaimed")) return;
        mail.SetField(Seen, true);
        if (mail.HasField("rewards")) u.ctlNoticeSystem.newMsgReceieved = true;
        else settleMessage(mail.Text("umid"));
        syncLocalDB();
    }

    /// <summary>The player has seen the list of wars that are open.</summary>
    internal void forgetNextWar() => nextWarUntil = 0;

    /// <summary>
    /// The war that the player can go on with, for some minutes after the last one: a long one that he hasn't entered and whose armies he can match,
    /// or else the next quick war. Null without soldiers.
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
