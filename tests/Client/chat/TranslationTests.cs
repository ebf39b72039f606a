/*
 * Checks how chat texts are translated, by the service or from a ready list. The constructor
 * points both service addresses in the preferences to a local listener, and Answer serves it in
 * the background until Dispose closes it. Answer notes each request in asked and takes the status
 * of each reply from status, which a test can change between two requests. Results reach the test
 * while it advances the stage.
 */
using System.Net;
using System.Net.Sockets;
using Quorvel.Client;
using Quorvel.Engine;

namespace Quorvel.Tests;

/// <summary>
/// In these tests, the translation service is a stub on this machine. It doesn't use .NET's own web server, because Windows may allow that only to administrators.
/// </summary>
[Collection(ClientTrees.Name)]
public sealed class TranslationTests : IDisposable
{
    private readonly TemporaryFolder folder = new();
    /// <summary>
    /// Port 0 lets the system choose a free port.
    /// </summary>
    private readonly TcpListener service = new(IPAddress.Loopback, 0);
    private readonly Stage stage = new();
    private readonly List<string> asked = [];
    private Func<int> status = () => 200;

    public TranslationTests()
    {
        Preferences.Open(folder.Path);
        // The listener must start before its address is read, because only then does LocalEndpoint
        // contain the real port.
        service.Start();
        foreach (var name in new[] { "translationTokenService", "translationService" }) Preferences.Set(name, $"http://{service.LocalEndpoint}");
        Preferences.Set("translationKey", "0123456789abcdef0123456789abcdef");
        _ = Answer();
    }

    public void Dispose()
    {
        // This makes the waiting accept in Answer throw, which ends its loop.
        service.Dispose();
        Preferences.Open(Path.Combine(folder.Path, "none"));
        folder.Dispose();
    }

    [Fact]
    public void A_text_is_translated_with_an_access_token_and_an_error_isnt_taken_for_a_translation()
    {
        var results = new List<(string Text, bool HasFailed)>();
        var system = TranslationSystem.Instance(stage);
        Assert.Same(system, TranslationSystem.Instance(stage));
        Ask();
        // The stub sends the same body with status 500, so only the status tells the client that
        // this is no translation.
        status = () => 500;
        Ask();
        Assert.Equal(("Käse & <Brot>", false), results[0]);
        Assert.True(results[1].HasFailed);
        Assert.Equal(
        [
            "POST /sts/v1.0/issueToken 0123456789abcdef0123456789abcdef Subscription-Key=0123456789abcdef0123456789abcdef",
            "GET /v2/Http.svc/Translate?text=cheese%20%26%20%E4%BD%A0&from=&to=de Bearer token1",
        ], asked.Take(2));

        // Keeps the stage running until the callback has added a result, and fails after
        // Device.Patience instead of hanging.
        void Ask()
        {
            var count = results.Count;
            system.TranslateMethod("cheese & 你", "de", text => results.Add((text, system.hasFailed)));
            for (var limit = DateTime.UtcNow + Device.Patience; results.Count == count; Thread.Sleep(1))
            {
                Assert.True(DateTime.UtcNow < limit);
                stage.Advance(Clock.FrameLength);
            }
        }
    }

    /// <summary>The key must never be sent over a network without encryption.</summary>
    [Fact]
    public void A_remote_address_without_encryption_isnt_used()
    {
        // The stub's address has no encryption either, but it is on this machine, so it counts as
        // set.
        Assert.True(TranslationSystem.IsSet);
        Preferences.Set("translationService", "http://translate.example");
        Assert.False(TranslationSystem.IsSet);
        Preferences.Set("translationService", "https://translate.example");
        Assert.True(TranslationSystem.IsSet);
    }

    [Fact]
    public void Chat_lines_of_computer_players_have_ready_translations()
    {
        Assert.Equal("Hallo zusammen!", KnownLines.In("DE", "みなさん、こんにちは！"));
        Assert.Null(KnownLines.In("DE", "What somebody typed"));
    }

    private async Task Answer()
    {
        while (true)
        {
            TcpClient client;
            try
            {
                client = await service.AcceptTcpClientAsync();
            }
            catch (Exception closed) when (closed is SocketException or ObjectDisposedException)
            {
                return;
            }
            using (client)
            {
                var reader = new StreamReader(client.GetStream());
                var request = (await reader.ReadLineAsync()).Split(' ');
                var headers = new Dictionary<string, string>();
                while (await reader.ReadLineAsync() is { Length: > 0 } line) headers[line.Split(": ")[0]] = line.Split(": ")[1];
                var (isToken, said) = (request[0] == "POST", headers.GetValueOrDefault("Authorization"));
                if (isToken)
                {
                    var body = new char[int.Parse(headers["Content-Length"])];
                    // The body may arrive in pieces, so this reads until the buffer is full.
                    await reader.ReadBlockAsync(body);
                    said = $"{headers["Ocp-Apim-Subscription-Key"]} {new string(body)}";
                }
                // The request is noted before the reply goes out, so it is in the list when the
                // client reports its result.
                asked.Add($"{request[0]} {request[1]} {said}");
                await using var reply = new StreamWriter(client.GetStream());
                // The reply states no length: its end is the end of the connection, which closes
                // when the writer is disposed of.
                await reply.WriteAsync($"HTTP/1.1 {status()} -\r\nConnection: close\r\n\r\n{(isToken ? "token1" : "<string xmlns=\"x\">Käse &amp; &lt;Brot&gt;</string>")}");
            }
        }
    }
}
