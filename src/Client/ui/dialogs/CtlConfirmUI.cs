using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>A question whose text its opener sets. What follows is done when the player says yes.</summary>
public class CtlConfirmUI : GameBehaviour
{
    [Scene("infoLable")] public Text infomation;

    private Action wanted;

    public override void OnDisabled() => wanted = null;

    public void ask(string question, Action yes)
    {
        setInfo(question);
        Object.Active = true;
        wanted = yes;
    }

    public virtual void confirm()
    {
        var deed = wanted;
        Object.Active = false;
        deed?.Invoke();
    }

    public virtual void setInfo(string info) => infomation.Value = info;

    public virtual void clearInfo() => infomation.Value = "";
}
