using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>
/// Deletes a message. If its rewards haven't been claimed, the player is asked first. After a deletion, the next message moves up into
/// the same row, so the second half of a double click is ignored.
/// </summary>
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
