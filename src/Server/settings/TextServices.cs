using Quorvel.Client;

namespace Quorvel.Server;

/// <summary>What players write to the game's makers: translations and opinions.</summary>
internal sealed class TextServices(World world)
{
    private const int Quotes = 86, Asked = 5;

    public void Enter(Services services)
    {
        services.ForAnybody("ServiceGetTranslationList", (_, reply) => reply.AddField("keyList", Sayings()));
        services.ForAnybody("ServiceUploadTranslation", (request, _) => Note("translation", request, "lng", "key", "value"));
        services.ForPlayers("ServiceFeedback", (request, _) => Note("feedback", request, "sendTime", "content"));
    }

    /// <summary>The wait screen's sayings are the texts that gain most from a native's hand.</summary>
    private static BSONObject Sayings()
    {
        var numbers = Enumerable.Range(1, Quotes).ToArray();
        Random.Shared.Shuffle(numbers);
        return Row.List(numbers.Take(Asked).Select(number => "Quote" + number));
    }

    private void Note(string kind, Request request, params ReadOnlySpan<string> fields)
    {
        var note = Row.Of(("player", request.Session.Player), ("time", world.Now));
        foreach (var field in fields)
        {
            if (request.Body[field] is not { } value || value.IsString && value.str.Length > CtlFeedbackUI.LongestText) throw new Refusal("verificationFailed");
            note.AddField(field, value);
        }
        world.Store.Keep(kind, Guid.NewGuid().ToString(), note);
    }
}
