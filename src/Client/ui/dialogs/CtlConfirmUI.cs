using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>A question whose text its opener sets.</summary>
public class CtlConfirmUI : GameBehaviour
{
    [Scene("infoLable")] public Text infomation;

    public virtual void setInfo(string info) => infomation.Value = info;

    public virtual void clearInfo() => infomation.Value = "";
}
