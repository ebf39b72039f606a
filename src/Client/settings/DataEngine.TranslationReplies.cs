namespace Quorvel.Client;

public partial class DataEngine
{
    /// <summary>Texts that players may translate. Where there are none, the battles open that the player had asked for.</summary>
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
