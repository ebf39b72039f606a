using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>Asks the player a question, and does the given deed if he says yes.</summary>
public class CtlConfirmUI : GameBehaviour
{
    [Scene("infoLable")] public Text infomation;

    [Scene] public Text okTitle;
    [Scene] public Button okButton;

    private Action wanted;

    public override void OnDisabled() => wanted = null;

    /// <param name="loss">The text key of the red button for a deed that destroys something for good. Null for all other deeds.</param>
    /// <param name="answer">The text key of the button if <paramref name="loss"/> is null.</param>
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
