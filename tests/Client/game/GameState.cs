using Quorvel.Client;

namespace Quorvel.Tests;

/// <summary>
/// A game state over a database given as text. It notes the events told to the game's makers, and its texts are their keys.
/// </summary>
public sealed class GameState : DataEngine
{
    public readonly List<(string Category, string Action, long Value)> Events = [];
    public readonly LinkedClient.Screen UI = new();

    public GameState(string db)
    {
        d = new Database { i = this, db = new XSONObject(db) };
        u = UI;
        lng = new Keys();
    }

    /// <summary>The number at a dotted path.</summary>
    public long this[string path] => path.Split('.').Aggregate(d.db, (node, name) => node[name]).GetNumber();

    public override void analysisEvent(string eventCategory, string eventAction, string eventLabel, long value) =>
        Events.Add((eventCategory, eventAction, value));

    private sealed class Keys : LngManager
    {
        public override string getText(string key) => key;
    }
}
