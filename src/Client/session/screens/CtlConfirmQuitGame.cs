using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>Asks the player before the program closes. Once he has confirmed, he can't change his mind.</summary>
public class CtlConfirmQuitGame : GameBehaviour
{
    [Scene("infoLable")] public Text infomation;
    [Scene] public Text okTitle, noTitle;
    [Scene] public Button okButton;
    [Scene] public Button noButton;
    [Scene] public SceneObject anim;

    public virtual void confirm()
    {
        anim.Active = true;
        okButton.Interactable = false;
        noButton.Interactable = false;
        Run(i.quitGame());
    }

    /// <summary>Nothing to do: the screen closes itself.</summary>
    public virtual void cancel() { }
}
