using System.Numerics;
using Quorvel.Client;
using Quorvel.Engine;

namespace Quorvel.Tests;

/// <summary>A newcomer's first day, from the first page to the guide's last word, in a world whose time is moved by hand.</summary>
[Collection(ClientTrees.Name)]
public sealed class GuideTests : IDisposable
{
    private readonly TemporaryFolder folder = new();
    private readonly TestServer server = new(tutorial: true) { Now = DateTimeOffset.UtcNow.ToUnixTimeMilliseconds() };
    private TestClient client;

    public GuideTests()
    {
        Start();
        client.PlayAsGuest();
        client.Until(() => client.UI.sceneLoaded, 30);
    }

    public void Dispose()
    {
        client.Dispose();
        server.Dispose();
        folder.Dispose();
    }

    private XSONObject db => client.Game.d.db;
    private CtlNoticeUI notices => client.UI.ctlNoticeUI;

    private void Start() => client = new TestClient(server: server, data: folder.Path);

    [Fact]
    public void Pages()
    {
        for (var page = 1; page <= 8; page++)
        {
            client.Advance(0.5);
            client.Screenshot("page" + page);
            client.Click(page is 3 or 4 or 5 or 6 ? $"tutorialUI/page{page}/press" : $"tutorialUI/page{page}/next");
        }
        client.Advance(0.5);
        client.Screenshot("n1");
        Assert.Equal("n1", notices.activeIndex);
    }
}
