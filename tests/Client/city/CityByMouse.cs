using System.Numerics;
using Quorvel.Client;
using Quorvel.Engine;

namespace Quorvel.Tests;

/// <summary>The base class of tests that play in a new city, buy buildings there, and drag buildings and the land with the mouse.</summary>
[Collection(ClientTrees.Name)]
public abstract class CityByMouse : IDisposable
{
    protected const string Palace = "BuildingUICanvas/1", Yes = "temp/TempYes", No = "temp/TempNo";

    protected readonly TemporaryFolder folder = new();
    protected TestClient client { get; set; }

    public void Dispose()
    {
        client?.Dispose();
        folder.Dispose();
        GC.SuppressFinalize(this);
    }

    protected void Enter(string data = null)
    {
        client = data is null ? TestClient.InCity() : new TestClient(server: TestWorld.Server, data: data);
        if (data is not null) client.Until(() => client.UI.initFinished || client.Shows("startUI/trialChoice"), 60);
        if (!client.UI.initFinished) client.PlayAsGuest();
        client.Until(() => client.UI.sceneLoaded, 5);
    }

    /// <summary>Buys a building as if the player had pressed the ground at the given place. It appears on the nearest open ground.</summary>
    protected SceneObject Buy(string type, float x, float y)
    {
        client.UI.clickPosition = new Vector3(x, y, 0);
        new SceneObject(client.Stage, "shop", client.UI.root).Add<BtnBuild>().doBuild(type);
        client.Advance(0.1);
        return client.Find("BuildingUICanvas/" + type);
    }

    protected void Drag(SceneObject item, Vector2 by, double hold = 0)
    {
        var (pointer, from) = (client.Stage.Pointer, item.ScreenPoint(0.5f, 0.4f));
        pointer.Move(from);
        pointer.Press(from);
        client.Advance(hold + 0.05);
        for (var step = 1; step <= 5; step++)
        {
            pointer.Move(from + by * step / 5);
            client.Advance(0.05);
        }
        pointer.Release(from + by);
        client.Advance(0.05);
    }
}
