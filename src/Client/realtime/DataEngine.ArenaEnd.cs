namespace Quorvel.Client;

/// <summary>Wars on the battle map that have ended. A mail tells how: the player sees each of them once, and then wants the next one.</summary>
public partial class DataEngine
{
    private const string Seen = "seen";

    /// <summary>So long it matters, however it went.</summary>
    private const long FreshWar = 10 * Minute;

    private long nextWarUntil;

    /// <summary>A window of its own tells of it. A place that has won nothing is worth that only as long as it's news.</summary>
    internal bool opensWindow(XSONObject mail) =>
        mail.Text("msgType") == "RoundEnded" && (mail.Text("rank") == "1" || mail.HasField("rewards") || mail.Long("timeStamp") > d.serverTime - FreshWar);

    /// <summary>The mail of a war whose end the player hasn't seen, or null.</summary>
    internal XSONObject unseenWar => messages.list.FirstOrDefault(mail => opensWindow(mail) && !mail.Flag(Seen) && !mail.Flag("rewardClaimed"));

    /// <summary>Its prize waits in the mail until he claims it. Without one, no other device tells of that war again.</summary>
    internal void seeWarEnd(XSONObject mail)
    {
        nextWarUntil = d.serverTime + FreshWar;
        if (mail.Flag("rewardClaimed")) return;
        mail.SetField(Seen, true);
        if (mail.HasField("rewards")) u.ctlNoticeSystem.newMsgReceieved = true;
        else settleMessage(mail.Text("umid"));
        syncLocalDB();
    }

    /// <summary>He has been where the next ones are.</summary>
    internal void forgetNextWar() => nextWarUntil = 0;

    /// <summary>What he can go on with, for some minutes after a war: a long one in which he isn't yet and whose armies he can match, else the next quick war. Null without soldiers.</summary>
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
