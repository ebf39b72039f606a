using System.Collections;
using System.Net;
using System.Net.Http;
using System.Text.RegularExpressions;
using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>
/// Translates texts with a web service, if the preferences name one: "translationTokenService" and "translationService" are its addresses without their
/// paths, and "translationKey" is the key of the subscription. This object exists until the game ends, no matter which scene is shown.
/// </summary>
public partial class TranslationSystem : Behaviour
{
    /// <summary>Seconds between renewals of the access token.</summary>
    public const int RefreshTokenDuration = 540;

    private const string TokenService = "translationTokenService", Service = "translationService";

    private static readonly HttpClient client = new() { Timeout = TimeSpan.FromSeconds(20) };

    public AdmAuthentication admAuth;

    private double untilRenewal;

    /// <summary>Whether a service is set, and its addresses are safe to use.</summary>
    public static bool IsSet => Address(TokenService) is not null && Address(Service) is not null;

    /// <summary>True while a callback is being given an error instead of a translation.</summary>
    public bool hasFailed { get; private set; }

    public string headerValue => "Bearer " + admAuth.token;

    /// <summary>The game's only instance, made when it is first asked for.</summary>
    public static TranslationSystem Instance(Stage stage) =>
        stage.Top.Child(nameof(TranslationSystem))?.Get<TranslationSystem>() ?? new SceneObject(stage, nameof(TranslationSystem)).Add<TranslationSystem>();

    public override void OnCreated() => Initialize();

    public override void OnFixedStep()
    {
        if ((untilRenewal -= Clock.FixedLength) > 0) return;
        untilRenewal = RefreshTokenDuration;
        RefreshToken();
    }

    public virtual void Initialize()
    {
        admAuth = new AdmAuthentication(Preferences.GetText("translationKey"));
        untilRenewal = RefreshTokenDuration;
        RefreshToken();
    }

    /// <summary>Asks for a new token. The old one stays in use until a new one arrives.</summary>
    public virtual void RefreshToken()
    {
        if (Address(TokenService) is { } address) admAuth.Renew(client, new Uri(address, "/sts/v1.0/issueToken"));
    }

    /// <summary>The callback gets the translation or, while <see cref="hasFailed"/> is set, the error. It is called once, on the main thread.</summary>
    public virtual void TranslateMethod(string textToDetect, string to, Action<string> callback) => Run(Translate(textToDetect, to, callback));

    public virtual IEnumerator Translate(string textToDetect, string to, Action<string> callback)
    {
        // The first token may not have arrived yet, or the request for it may have failed.
        if (admAuth.token == "" && admAuth.renewal is null or { IsCompleted: true }) RefreshToken();
        while (admAuth.token == "" && admAuth.renewal is { IsCompleted: false }) yield return null;
        var request = Ask(textToDetect, to);
        while (!request.IsCompleted) yield return null;
        hasFailed = !request.IsCompletedSuccessfully;
        try
        {
            if (hasFailed) callback(request.Exception?.GetBaseException().Message ?? "The translation took too long.");
            else callback(WebUtility.HtmlDecode(Tags().Replace(request.Result, "")));
        }
        finally
        {
            hasFailed = false;
        }
    }

    private async Task<string> Ask(string text, string to)
    {
        var address = Address(Service) ?? throw new InvalidOperationException("No translation service is set.");
        var question = $"/v2/Http.svc/Translate?text={Uri.EscapeDataString(text)}&from=&to={Uri.EscapeDataString(to)}";
        using var request = new HttpRequestMessage(HttpMethod.Get, new Uri(address, question));
        request.Headers.TryAddWithoutValidation("Authorization", headerValue);
        using var reply = await client.SendAsync(request);
        return await reply.EnsureSuccessStatusCode().Content.ReadAsStringAsync();
    }

    /// <summary>
    /// The address in a preference. Null unless it uses HTTPS or is on this machine, because the key and the texts must not be sent over a
    /// network without encryption.
    /// </summary>
    private static Uri Address(string preference) => Uri.TryCreate(Preferences.GetText(preference), UriKind.Absolute, out var address)
        && (address.Scheme == Uri.UriSchemeHttps || address is { IsLoopback: true, Scheme: "http" }) ? address : null;

    [GeneratedRegex("<([^>]*)>")]
    private static partial Regex Tags();
}

/// <summary>Gets access tokens for a subscription key.</summary>
public sealed class AdmAuthentication(string key)
{
    /// <summary>Empty until the first token has come.</summary>
    public volatile string token = "";

    internal System.Threading.Tasks.Task renewal { get; private set; }

    internal void Renew(HttpClient client, Uri address) => renewal = Ask(client, address);

    private async System.Threading.Tasks.Task Ask(HttpClient client, Uri address)
    {
        try
        {
            using var request = new HttpRequestMessage(HttpMethod.Post, address) { Content = new FormUrlEncodedContent([new("Subscription-Key", key)]) };
            request.Headers.TryAddWithoutValidation("Ocp-Apim-Subscription-Key", key);
            using var reply = await client.SendAsync(request);
            token = await reply.EnsureSuccessStatusCode().Content.ReadAsStringAsync();
        }
        catch (Exception failure) when (failure is HttpRequestException or OperationCanceledException)
        {
            xDebug.LogError("No access token for translations: " + failure.Message);
        }
    }
}
