namespace Quorvel.Client;

public partial class DataEngine
{
    /// <summary>Texts that players may translate. If there are none, the battles that the player had asked for open.</summary>
    public virtual void getTranslationListSucceeded(BSONObject reply)
    {
        u.waiting = false;
        if (!succeeded(reply)) xDebug.LogError("getTranslationList 返回失败");
        else if (reply["keyList"] is { Count: > 0 } texts)
        {
            u.ctlTranslationUI.translationList = texts.ToXSONObject();
            u.setPopupBefore(u.battleEntranceUI, u.translationUI);
            return;
        }
        u.setPopupUI(u.battleEntranceUI, "");
    }
}
