using Quorvel.Client;

namespace Quorvel.Tests;

/// <summary>A game state over a database given as text, which notes the events told to the game's makers.</summary>
public sealed class GameState : DataEngine
{
    public readonly List<(string Category, string Action, long Value)> Events = [];

    public GameState(string db)
    {
        d = new Database { i = this, db = new XSONObject(db) };
        u = new UIEngine();
    }

    /// <summary>The number at a dotted path.</summary>
    public long this[string path] => path.Split('.').Aggregate(d.db, (node, name) => node[name]).GetNumber();

    public override void analysisEvent(string eventCategory, string eventAction, string eventLabel, long value) =>
        Events.Add((eventCategory, eventAction, value));
}
