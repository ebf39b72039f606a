using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>A chat that can show the world's channel. The world's lines are shown in the player's language if they can be translated.</summary>
public abstract class WorldChatView : ChatView
{
    protected const string World = "World";

    [Scene] public Image tranSwitchButton;

    public string activeChannel = "";

    /// <summary>Whether the world's lines are shown in the player's language.</summary>
    public bool showTranslated = true;

    /// <summary>Prepares the lines of computer players, so that they are ready before anybody can open the chat.</summary>
    public override void OnCreated() => KnownLines.Prepare();

    public override void OnEnabled()
    {
        base.OnEnabled();
        ShowSwitch();
    }

    public virtual void switchTranslationStatus()
    {
        showTranslated = !showTranslated;
        ShowSwitch();
        fillMessageList(messages);
    }

    private void ShowSwitch() => tranSwitchButton.SpriteName = showTranslated ? "toggle_on" : "toggle_off";
}
