namespace Quorvel.Client;

public partial class DataEngine
{
    /// <summary>Texts that players may translate.</summary>
    public virtual void getTranslationListSucceeded(BSONObject reply)
    {
        u.waiting = false;
        if (!succeeded(reply)) xDebug.LogError("getTranslationList 返回失败");
        else if (reply["keyList"] is { } texts)
        {
            u.ctlTranslationUI?.translationList = texts.ToXSONObject();
            u.setPopupUI(u.translationUI, "");
        }
    }
}
