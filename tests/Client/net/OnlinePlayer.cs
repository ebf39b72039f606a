/*
 * Builds a playable DataEngine step by step: static file and thread state first, then the
 * database, the link, a guest account, the sync and finally the ActiveX connection. Begin needs
 * the reply to autoRegister, which in turn needs a started session. Game time moves only when
 * client.Advance is called, so waiting goes through Until, which advances the game while other
 * threads work. Dispose lets that work finish before it removes the folder and clears the static
 * keys.
 */
using System.Collections.Concurrent;
using System.Runtime.CompilerServices;
using Quorvel.Client;

namespace Quorvel.Tests;

/// <summary>The real game with a guest's account, its files and its links, from the handshake to the first heartbeat's reply.</summary>
public sealed class OnlinePlayer : IDisposable
{
    private readonly TestClient client = new();
    private readonly TemporaryFolder folder = new();

    public OnlinePlayer(int gateway)
    {
        FileIO.hashTable = new ConcurrentDictionary<string, object>();
        FileIO.persistentPath = folder.Path;
        Nucleus.init();
        Game.dataFolder = Game.persistentPath = folder.Path;
        Game.u = client.UI;
        Game.allowInit = false;
        Game.gatewayPort = gateway;
        Game.allowLocalSync = true;
        Game.d = new Database { vault = new PasswordVault(new KeyFile(folder.Path + ".key")) };
        Game.d.init(Game);
        Game.r = new RemoteDatabaseX { i = Game };
        Game.r.init();
        Game.enableRUpdate = true;
        Until(() => Game.r.sessionStarted);

        Game.r.autoRegister();
        Until(() => Game.r.reginResultStr != null);
        Begin(new BSONObject(Game.r.reginResultStr)["player"]);
    }

    public DataEngine Game => client.Game;

    /// <summary>Lets time pass slowly enough for work on other threads.</summary>
    public void Until(Func<bool> condition, [CallerArgumentExpression(nameof(condition))] string wanted = "")
    {
        // The limit is a minute of real time, while a pass moves the game by only 0.01. A
        // condition that is already true returns without advancing the game.
        for (var limit = DateTime.UtcNow.AddSeconds(60); !condition();)
        {
            Assert.True(DateTime.UtcNow < limit, "After a minute there is still no " + wanted);
            Assert.True(Game.r.globalStatus, Game.r.maintenanceMsg);
            // Game time stands still for up to a second while the link is busy, so a slow reply
            // doesn't cost the game many frames.
            SpinWait.SpinUntil(() => !Game.r.isBusy, 1000);
            client.Advance(0.01);
            Thread.Sleep(1);
        }
    }

    /// <summary>Brings the next heartbeat forward and waits until its reply has been applied.</summary>
    public void Heartbeat()
    {
        Until(() => Game.sync.allowHeartbeat);
        Game.d.timer = 200;
        // Without this wait, the next one could end at once, before the heartbeat has even begun.
        Until(() => !Game.sync.allowHeartbeat);
        Until(() => Game.sync.allowHeartbeat);
    }

    public void Dispose()
    {
        // No new heartbeat may start, or the wait below might not find the game at rest.
        Game.enableHeartbeat = Game.enableAUpdate = false;
        Game.a.closeConnection();
        Until(() => Game.sync.allowHeartbeat && Nucleus.waitingQueue.IsEmpty && Nucleus.isRunningQueueEmpty());
        client.Dispose();
        Nucleus.init();
        folder.Dispose();
        (XSONObject.memkey, FileIO.svrkey, FileIO.key) = (0, 0, null);
    }

    private void Begin(BSONObject player)
    {
        var db = player.ToXSONObject();
        db.path = "$";
        XSONObject.initWriteSignals();
        XSONObject.setAllWritable();
        var info = player["playerInfo"];
        (Game.d.db, Game.d.serverTime) = (db, info["serverTime"].n);
        (Game.d.uuid, Game.d.username, Game.d.password) = (info["uuid"].str, info["username"].str, info["password"].str);
        // The sync starts only after the database and the login data are in place.
        Game.sync = new Sync();
        Game.sync.initSync(Game);
        new Gear("method", Game.sync.heartbeatInit).run();
        Until(() => Game.continueInit);

        Game.a = new ActiveX { i = Game };
        Game.a.init();
        // These come last, so that no frame works with a half-built game.
        Game.enableFrameUpdate = Game.enableHeartbeat = Game.enableAUpdate = true;
    }
}
