using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>A chat that can show the world's channel. Messages there are shown in the player's language if they can be translated.</summary>
public abstract class WorldChatView : ChatView
{
    protected const string World = "World";

    [Scene] public Image tranSwitchButton;

    public string activeChannel = "";

    /// <summary>Whether messages in the world's channel are shown in the player's language.</summary>
    public bool showTranslated = true;

    /// <summary>Reads the translations of what computer players say, so that they are ready before anybody can open the chat.</summary>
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
