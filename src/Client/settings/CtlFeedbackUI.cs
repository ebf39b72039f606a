using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>What the player thinks of the game, written to its makers.</summary>
public class CtlFeedbackUI : GameBehaviour
{
    /// <summary>In UTF-16 characters, as the server counts them.</summary>
    public const int LongestText = 2000;

    /// <summary>As it stood when the player left the field.</summary>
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
        // Requests carry no line breaks: without a blank in their place words would run together.
        feedbackInputField.Value = feedbackText = u.censorInput(feedbackText.Replace('\n', ' ')).Trim();
        if (feedbackText == "")
        {
            u.toast(i.lng.getText("FeedbackEmpty"), "red");
            return;
        }
        i.order(nameof(i.r.feedback), XSONObject.obj.With(("content", feedbackText)), XSONObject.obj);
        feedbackInputField.Value = feedbackText = "";
    }

    /// <summary>What couldn't be sent stands in the field again, unless something else does.</summary>
    internal void takeBack(string text)
    {
        if (feedbackInputField.Value == "") feedbackInputField.Value = feedbackText = text;
    }
}
