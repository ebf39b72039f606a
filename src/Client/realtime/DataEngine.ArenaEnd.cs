namespace Quorvel.Client;

/// <summary>
/// What happens after a war on the battle map: a letter tells the player how he did, a window shows him the result once, and the guide then leads him to
/// the next war.
/// </summary>
public partial class DataEngine
{
    private const string Seen = "seen";

    /// <summary>
    /// How long a window can still show the result of a war that brought the player nothing. After he has seen the result of any war, the guide
    /// leads him to the next one for just as long.
    /// </summary>
    private const long FreshWar = 10 * Minute;

    private long nextWarUntil;

    /// <summary>Whether a letter reports the result of a war and should open a window for it. After ten minutes, only a victory or a prize still does.</summary>
    internal bool opensWindow(XSONObject mail) =>
        mail.Text("msgType") == "RoundEnded" && (mail.Text("rank") == "1" || mail.HasField("rewards") || mail.Long("timeStamp") > d.serverTime - FreshWar);

    /// <summary>The letter about a war whose result the player hasn't seen, or null.</summary>
    internal XSONObject unseenWar => messages.list.FirstOrDefault(mail => opensWindow(mail) && !mail.Flag(Seen) && !mail.Flag("rewardClaimed"));

    /// <summary>
    /// Records that the player has seen the result of a war. If there is a prize, it waits in the mail until he claims it. If there is none, his other
    /// devices don't show him the result again.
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

    /// <summary>Called when the player sees the list of open wars. The guide then no longer has to lead him to the next one.</summary>
    internal void forgetNextWar() => nextWarUntil = 0;

    /// <summary>
    /// The war to which the guide leads the player for ten minutes after he has seen the result of the previous one: a long war whose armies he can match
    /// or, if there is none, a quick war. Wars that he can't enter, or has already entered, are left out. Null when the ten minutes are over, if there is no
    /// such war, or if he has no soldiers.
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
