using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>
/// A line in the channel of the world, the nation or the brotherhood. Players from all over the world write in many
/// languages, so the lines in the world's channel are translated, unless the player prefers the original.
/// </summary>
public class CtlChatItem : ChatItem
{
    // Translations are kept in the message itself, because each new line moves the older ones to other rows.
    private const string Translated = "translatedContent", Asked = "translationAsked";

    private WorldChatView chat => field ??= Object.GetInParents<WorldChatView>();

    private BSONObject shown;

    protected override void Show(BSONObject message)
    {
        shown = message;
        base.Show(message);
        if (chat.activeChannel != "World") return;
        if (chat.showTranslated) showTranslation();
        else showOrigional();
    }

    public virtual void showOrigional() => msgContent.Value = shown.Text("Content");

    /// <summary>Lines of computer players exist in all languages. Any other line is shown as it was typed until a service has translated it.</summary>
    public virtual void showTranslation()
    {
        var (message, content) = (shown, shown.Text("Content"));
        if ((message[Translated]?.str ?? KnownLines.In(i.preferLng, content)) is { } translation) msgContent.Value = translation;
        else if (content != "" && message["SenderID"]?.str != i.d.uuid && TranslationSystem.IsSet && !message.HasField(Asked))
        {
            message.SetField(Asked, true);
            var service = TranslationSystem.Instance(Stage);
            service.TranslateMethod(content, i.translationTargetLng, result =>
            {
                if (!service.hasFailed) translateCallback(message, result);
            });
        }
    }

    /// <summary>Stores a translation, and shows it if this row still shows the same line.</summary>
    public virtual void translateCallback(BSONObject message, string result)
    {
        message.SetField(Translated, result);
        if (shown == message && chat.activeChannel == "World" && chat.showTranslated) msgContent.Value = result;
    }
}
