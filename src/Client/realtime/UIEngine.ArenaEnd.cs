using System.Collections;
using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>Shows the player how a war on the battle map has ended for him, and takes him to his prize or to the next war.</summary>
public partial class UIEngine
{
    [Scene] public SceneObject warEndUI;

    /// <summary>
    /// Set when there may be a war whose end the player hasn't seen. He sees it at once if he is still looking at the map, and otherwise in
    /// his city, as soon as nothing else is open.
    /// </summary>
    public bool warEndSignal;

    public string getWarEnd(XSONObject mail) => i.lng.getText(getWarEndKey(mail)).Replace("[1]", mail.Text("rank"));

    internal static string getWarEndKey(XSONObject mail) => mail.HasField("survivors") ? "MsgRoundEndedContent" : "FinalPlace";

    /// <summary>The throne that the player has won, or the reason why he got no gems; "" if there is nothing to say.</summary>
    public string getWarNote(XSONObject mail) =>
        mail.HasField("throne") ? i.lng.getText(mail.Text("throne") + "Title") : mail.HasField("prizesWon") ? i.lng.getText("PrizesWon") : "";

    private void tellWarEnd()
    {
        if (!warEndSignal || waiting || tellsNews || !(RTSUI.ActiveInScene || isCityInView && !moveLock && !toastMsg.hasMoments)) return;
        warEndSignal = false;
        if (i.unseenWar is { } mail) warEndUI.Get<CtlWarEndUI>().show(mail);
    }

    /// <summary>Takes the player to his city and claims the prize there. Until then, it stays in the mail.</summary>
    internal IEnumerator fetchWarPrize(XSONObject mail)
    {
        if (i.activeUAID is not null) yield return exitRTSUI();
        claimMail(mail.Text("umid"), ctlMoment.Object, null);
        i.seeWarEnd(mail);
        warEndSignal = true;
    }

    /// <summary>Takes the player to the list of open wars.</summary>
    internal IEnumerator findNextWar()
    {
        if (i.activeUAID is not null) yield return exitRTSUI();
        setPopupUI(rtsEntranceUI, "");
    }

    /// <summary>Takes the player to the list of wars. If the given war isn't free, a window says what it costs.</summary>
    internal void leadToWar(XSONObject arena)
    {
        setPopupUI(rtsEntranceUI, "");
        if (new ArenaTerms(i, arena.Text("arenaType")).isFree) return;
        ctlRTSEntranceUI.rtsJoinConfirmUI.sourceData = arena;
        ctlRTSEntranceUI.joinConfirmUI.Active = true;
    }
}
