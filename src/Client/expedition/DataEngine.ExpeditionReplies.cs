/*
 * Stores the opponents from the server's reply before opening the expedition's popup; a refusal
 * shows a toast and leaves the previous list as it was.
 */
namespace Quorvel.Client;

public partial class DataEngine
{
    public XSONObject expeditionOppList;

    public virtual void getExpeditionMatchCallback(BSONObject reply)
    {
        u.waiting = false;
        if (!succeeded(reply))
        {
            xDebug.LogError("远征 返回匹配的对手失败");
            u.toast(lng.getText("NobodyFound"), "red");
        }
        else if (reply["oppPlayers"] is { } opponents)
        {
            expeditionOppList = opponents.ToXSONObject();
            u.setPopupUI(u.expeditionUI, "");
        }
    }
}
