using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>Sends the player's opinion of the game to its makers.</summary>
public class CtlFeedbackUI : GameBehaviour
{
    /// <summary>How many UTF-16 characters a text may have. The server refuses a longer one.</summary>
    public const int LongestText = 2000;

    /// <summary>The text of the field, stored whenever the player leaves it.</summary>
    public string feedbackText = "";

    [Scene("feedback")] public InputField feedbackInputField;

    public virtual void OnEndEdit()
    {
        feedbackText = feedbackInputField.Value;
        if (feedbackText.Length <= LongestText) return;
        feedbackInputField.Value = feedbackText = feedbackText[..LongestText];
        u.toast(i.lng.getText("TextMax500"), "red");
    }

    public virtual void sendFeedback()
    {
        // Line breaks would be lost in the request. Blanks in their place keep the words apart.
        feedbackInputField.Value = feedbackText = u.censorInput(feedbackText.Replace('\n', ' ')).Trim();
        if (feedbackText == "")
        {
            u.toast(i.lng.getText("FeedbackEmpty"), "red");
            return;
        }
        i.order(nameof(i.r.feedback), XSONObject.obj.With(("content", feedbackText)), XSONObject.obj);
        feedbackInputField.Value = feedbackText = "";
    }

    /// <summary>If a text couldn't be sent, the player finds it in the field again, unless he has written something else there.</summary>
    internal void takeBack(string text)
    {
        if (feedbackInputField.Value == "") feedbackInputField.Value = feedbackText = text;
    }
}
