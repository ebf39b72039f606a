/*
 * Registers the handlers for translations and feedback: translation requests go on to
 * Translations, which does its own checks, while feedback is checked and stored here.
 */
using Quorvel.Client;

namespace Quorvel.Server;

/// <summary>Receives what players write: translations of the game's texts, which only their author sees, and feedback for the operator of the server.</summary>
internal sealed class TextServices(World world, Translations translations)
{
    public void Enter(Services services)
    {
        // Before a log-in the session's player is "", for whom no translations are looked up, so
        // any of the sayings may be offered.
        services.ForAnybody("ServiceGetTranslationList", (request, reply) => reply.AddField("keyList", Row.List(translations.Open(request.Session.Player, request.Text("Language")))));
        services.ForAnybody("ServiceUploadTranslation", (request, _) => translations.Keep(request.Session.Player, request.Text("lng"), request.Text("key"), request.Text("value")));
        services.ForPlayers("ServiceFeedback", (request, _) => KeepFeedback(request));
    }

    private void KeepFeedback(Request request)
    {
        var content = request.Text("content");
        if (content.Length > CtlFeedbackUI.LongestText) throw new Refusal("verificationFailed");
        if (!request.Player.HasTimeToWrite()) throw Refusal.To(request.Player, "more opinions than anybody could write");
        // A new GUID as key keeps each opinion in its own row, and "time" comes from the server,
        // "sendTime" from the request.
        world.Store.Keep("feedback", Guid.NewGuid().ToString(), Row.Of(("player", request.Player.Id), ("time", world.Now), ("sendTime", request.Number("sendTime")), ("content", content)));
    }
}
