using System.Collections;
using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>How a war on the battle map has ended for the player.</summary>
public partial class UIEngine
{
    [Scene] public SceneObject warEndUI;

    /// <summary>Its mail has just come. Who still looks at the map gets a window of its own for it, others hear of it in the city, as soon as that is open.</summary>
    public void tellWarEnd(XSONObject mail) => Stage.Post(() => Run(showWarEnd(mail)));

    public string getWarEnd(XSONObject mail) => i.lng.getText("MsgRoundEndedContent").Replace("[1]", mail.Text("rank"));

    /// <summary>The throne that the player has won, or why he has got no gems; "" for neither.</summary>
    public string getWarNote(XSONObject mail) =>
        mail.HasField("throne") ? i.lng.getText(mail.Text("throne") + "Title") : mail.HasField("prizesWon") ? i.lng.getText("PrizesWon") : "";

    private IEnumerator showWarEnd(XSONObject mail)
    {
        while (!initFinished) yield return null;
        var isWon = mail.Long("rewards", "gem") > 0;
        if (i.activeUAID is not null) warEndUI.Get<CtlWarEndUI>().show(mail);
        else toastMsg.celebrate(getWarEnd(mail), "green", isWon ? "btnMissions" : "btnRank", isWon ? "victory" : "success", null);
    }

    /// <summary>From the map to the city, where the prize is paid. Until then it lies in the mail.</summary>
    internal IEnumerator fetchWarPrize(string umid)
    {
        yield return exitRTSUI();
        claimMail(umid, ctlMoment.Object, null);
    }

    /// <summary>From the map to the list of those that are open.</summary>
    internal IEnumerator findNextWar()
    {
        yield return exitRTSUI();
        setPopupUI(rtsEntranceUI, "");
    }
}
