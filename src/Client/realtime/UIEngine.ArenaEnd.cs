using System.Collections;
using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>How a war on the battle map has ended for the player.</summary>
public partial class UIEngine
{
    [Scene] public SceneObject warEndUI;

    /// <summary>
    /// There may be a war whose end the player hasn't seen. He is told at once if he still looks at the map, otherwise in the city, as soon as
    /// nothing else is open.
    /// </summary>
    public bool warEndSignal;

    public string getWarEnd(XSONObject mail) => i.lng.getText("MsgRoundEndedContent").Replace("[1]", mail.Text("rank"));

    /// <summary>The throne that the player has won, or why he has got no gems; "" for neither.</summary>
    public string getWarNote(XSONObject mail) =>
        mail.HasField("throne") ? i.lng.getText(mail.Text("throne") + "Title") : mail.HasField("prizesWon") ? i.lng.getText("PrizesWon") : "";

    private void tellWarEnd()
    {
        if (!warEndSignal || waiting || tellsNews || !(RTSUI.ActiveInScene || canShowButtons && !moveLock && mainUI.ActiveInScene && !toastMsg.hasMoments)) return;
        warEndSignal = false;
        if (i.unseenWar is { } mail) warEndUI.Get<CtlWarEndUI>().show(mail);
    }

    /// <summary>The prize is paid in the city. Until then it lies in the mail.</summary>
    internal IEnumerator fetchWarPrize(XSONObject mail)
    {
        if (i.activeUAID is not null) yield return exitRTSUI();
        claimMail(mail.Text("umid"), ctlMoment.Object, null);
        i.seeWarEnd(mail);
        warEndSignal = true;
    }

    /// <summary>Leads to the list of wars that are open.</summary>
    internal IEnumerator findNextWar()
    {
        if (i.activeUAID is not null) yield return exitRTSUI();
        setPopupUI(rtsEntranceUI, "");
    }

    /// <summary>Leads to where the player enters a war. He reads first what it takes.</summary>
    internal void leadToWar(XSONObject arena)
    {
        setPopupUI(rtsEntranceUI, "");
        if (new ArenaTerms(i, arena.Text("arenaType")).isFree) return;
        ctlRTSEntranceUI.rtsJoinConfirmUI.sourceData = arena;
        ctlRTSEntranceUI.joinConfirmUI.Active = true;
    }
}
