using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>Sends the player's opinion of the game to the people who run the server.</summary>
public class CtlFeedbackUI : GameBehaviour
{
    /// <summary>How many UTF-16 characters a text may have. The server refuses a longer one.</summary>
    public const int LongestText = 2000;

    /// <summary>A copy of the field's text, made when the player leaves the field.</summary>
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
        // Line breaks would be lost in the request. Spaces in their place keep the words apart.
        feedbackInputField.Value = feedbackText = u.censorInput(feedbackText.Replace('\n', ' ')).Trim();
        if (feedbackText == "")
        {
            u.toast(i.lng.getText("FeedbackEmpty"), "red");
            return;
        }
        i.order(nameof(i.r.feedback), XSONObject.obj.With(("content", feedbackText)), XSONObject.obj);
        feedbackInputField.Value = feedbackText = "";
    }

    /// <summary>Puts a refused text back into the field, unless the player has written something new there.</summary>
    internal void takeBack(string text)
    {
        if (feedbackInputField.Value == "") feedbackInputField.Value = feedbackText = text;
    }
}
