using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>Throws a message away. If rewards go with it, the player is asked first. A moment later the next message stands in its row.</summary>
public class BtnDeleteMsg : GameBehaviour, IPointerDown
{
    public string umid;

    private OnePress press;

    public virtual void OnPointerDown(PointerEvent pointer)
    {
        if (!press.Take(i)) return;
        var message = i.getMessageByUMID(umid);
        if (message.At("rewards") is { Count: > 0 } && !message.Flag("rewardClaimed"))
        {
            var asked = umid;
            u.ctlConfirmUI.ask(i.lng.getText("DeleteUnclaimed"), () => delete(asked), "Delete");
        }
        else delete(umid);
    }

    private void delete(string umid)
    {
        i.deleteMessageByUMID(umid);
        u.ctlMessageUI.fillMessageList();
    }
}
