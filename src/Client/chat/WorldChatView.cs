using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>A chat in which the world speaks: its lines are shown in the player's language where they can be translated.</summary>
public abstract class WorldChatView : ChatView
{
    protected const string World = "World";

    [Scene] public Image tranSwitchButton;

    public string activeChannel = "";

    /// <summary>The world's lines are shown in the player's language.</summary>
    public bool showTranslated = true;

    /// <summary>This way the words of computer players are ready before anybody can open the chat.</summary>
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
