using Quorvel.Client;
using Quorvel.Engine;

namespace Quorvel.Tests;

/// <summary>
/// A game state whose database is given as text. It keeps a list of the analytics
/// events, and shows the key of each text instead of the text.
/// </summary>
public sealed class GameState : DataEngine
{
    public readonly List<(string Category, string Action, long Value)> Events = [];
    public readonly LinkedClient.Screen UI = new();

    public GameState(string db)
    {
        d = new Database { i = this, db = new XSONObject(db) };
        d.db["playerInfo"]?.SetField("orders", XSONObject.obj);
        u = UI;
        UI.i = this;
        lng = new Keys();
        r = new RemoteDatabaseX { i = this };
        new SceneObject(new Stage(), "Root").Add(this);
    }

    /// <summary>The number at a dotted path.</summary>
    public long this[string path] => path.Split('.').Aggregate(d.db, (node, name) => node[name]).GetNumber();

    /// <summary>Checks the numbers at dotted paths, which are given as "path=number path=number".</summary>
    public void Holds(string numbers)
    {
        foreach (var entry in numbers.Split(' ')) Assert.Equal(entry, entry.Split('=')[0] + "=" + this[entry.Split('=')[0]]);
    }

    // These do nothing, because tests call the operations one by one.
    public override void OnCreated() { }
    public override void OnEnabled() { }
    public override void OnFrame() { }
    public override void OnFixedStep() { }

    public override void analysisEvent(string eventCategory, string eventAction, string eventLabel, long value) =>
        Events.Add((eventCategory, eventAction, value));

    /// <summary>Gives each text's key in place of the text.</summary>
    public sealed class Keys : LngManager
    {
        public override string getText(string key) => key;
    }
}
