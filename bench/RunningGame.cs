using System.Diagnostics;
using Quorvel.Client;
using Quorvel.Engine;
using Quorvel.Server;

namespace Quorvel.Bench;

/// <summary>The program as a player runs it, in real time and with its files in a folder, but without a window.</summary>
sealed class RunningGame
{
    private readonly Task<GameServer> starting;

    /// <param name="data">The player's folder, as for the program's option "--data".</param>
    /// <param name="server">The address of another process's server; if null, a server is started in this process.</param>
    public RunningGame(string data, string server = null)
    {
        Log.Sink = static (_, _) => { };
        data = Directory.CreateDirectory(data).FullName;
        if (server is null) starting = Task.Run(() => new GameServer(new ServerSettings { Folder = Path.Combine(data, "world"), ReadyCities = true }));
        Preferences.Open(data);
        Platform = new PlainPlatform { DataFolder = data };
        if (server is not null) Platform.Options["server"] = server;
        Stage = new Stage { Platform = Platform };
        Stage.View.Resize(1280, 854);
        GameScene.Prepare(Stage);
        GameScene.Open(Stage);
    }

    public Stage Stage { get; }
    public PlainPlatform Platform { get; }
    public DataEngine Game => Stage.Top.Child("Root")?.Get<DataEngine>();

    public World World => starting.Result.World;

    public void FindServer()
    {
        Until(() => starting.IsCompleted);
        (Platform.Options["server"], Platform.Options["ownServer"]) = ("127.0.0.1:" + starting.Result.Addresses.Game, "");
    }

    /// <summary>Stops the server's gifts of gems.</summary>
    public void StopGifts() => starting.Result.World.Do(() => starting.Result.World.Players.Find(Game.d.uuid)["playerInfo"].SetField("treasureNext", long.MaxValue));

    /// <summary>Lets frames pass until the condition is true, and does the given work after each of them.</summary>
    public void Until(Func<bool> condition, Action afterFrame = null)
    {
        for (var last = Stopwatch.GetTimestamp(); !condition();)
        {
            Thread.Sleep(2);
            var now = Stopwatch.GetTimestamp();
            lock (Stage.Gate)
            {
                Stage.Advance(Stopwatch.GetElapsedTime(last, now).TotalSeconds);
                afterFrame?.Invoke();
            }
            last = now;
        }
    }
}
