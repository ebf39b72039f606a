using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>A question whose text its opener sets. What follows is done when the player says yes.</summary>
public class CtlConfirmUI : GameBehaviour
{
    [Scene("infoLable")] public Text infomation;

    [Scene] public Text okTitle;
    [Scene] public Button okButton;

    private Action wanted;

    public override void OnDisabled() => wanted = null;

    /// <param name="loss">The text key of the deed, if that loses something for good: the button names it, in red.</param>
    /// <param name="answer">The text key of the button otherwise.</param>
    public void ask(string question, Action yes, string loss = null, string answer = "Sure")
    {
        setInfo(question);
        okTitle.Value = i.lng.getText(loss ?? answer);
        okTitle.Style = okButton.Style = loss is null ? "primary" : "danger";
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
