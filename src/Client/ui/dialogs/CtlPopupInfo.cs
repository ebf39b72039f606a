using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>A popup that shows a text until the player confirms it.</summary>
public class CtlPopupInfo : GameBehaviour
{
    [Scene("infoLable")] public Text infomation;
    [Scene] public Text okTitle;

    public virtual void setInfo(string info) => infomation.Value = info;

    public virtual void clearInfo() => infomation.Value = "";
}
