using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>Something to read and to confirm.</summary>
public class CtlPopupInfo : GameBehaviour
{
    [Scene("infoLable")] public Text infomation;
    [Scene] public Text okTitle;

    public virtual void setInfo(string info) => infomation.Value = info;

    public virtual void clearInfo() => infomation.Value = "";
}
