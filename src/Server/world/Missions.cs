using Quorvel.Client;

namespace Quorvel.Server;

/// <summary>The points of the missions that the council runs: for players, brotherhoods and nations.</summary>
internal sealed class Missions(World world)
{
    public static readonly string[] Policies = ["policy4", "policy8", "policy14"];

    private static readonly string[] kinds = ["player", "brotherhood", "nation"];

    /// <summary>Points by the id of a "player", "brotherhood" or "nation".</summary>
    public BSONObject Scores(string kind) => world.Store.Find("mission", kind) ?? BSONObject.obj;

    public void Add(string kind, string id, long points)
    {
        if (string.IsNullOrEmpty(id)) return;
        var scores = Scores(kind);
        scores.SetField(id, (scores[id]?.n ?? 0) + points);
        world.Store.Keep("mission", kind, scores);
    }

    public void Begin(string policy) => world.Store.Remove("mission", kinds[Array.IndexOf(Policies, policy)]);
}
