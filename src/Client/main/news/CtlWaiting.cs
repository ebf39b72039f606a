using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>Announces what has opened in the game, and marks the buttons that lead to whatever waits for the player.</summary>
public class CtlWaiting : LiveView
{
    /// <summary>The name of the record that says which parts of the game the player knows to be open. It is kept with the guide's notices.</summary>
    internal const string Record = "open";

    private readonly List<(SceneObject Way, List<MarkedWay> Lines)> ways = [];
    private readonly Dictionary<SceneObject, SceneObject> marks = [];
    private readonly List<Unlock> opened = [];
    private List<MarkedWay> lines;

    public override void OnStarted()
    {
        lines = [.. Object.Children.Select(static line => line.Get<MarkedWay>())];
        foreach (var way in lines.SelectMany(static line => line.Marked).Distinct()) ways.Add((way, lines.FindAll(line => line.Marked.Contains(way))));
    }

    public override void updateUI()
    {
        if (lines is null || !u.initFinished || !i.enableFrameUpdate || !i.d.db.Flag("playerInfo", "tutorialFinished")) return;
        if (i.d.db.At("playerInfo", "notice", Record) is null) Begin();
        var canTell = u.isCityInView;
        for (var at = 0; at < lines.Count; at++)
            if (lines[at] is Unlock unlock && unlock.Opens(canTell)) opened.Add(unlock);
        if (opened.Count > 0) Tell();
        for (var at = 0; at < ways.Count; at++) Mark(ways[at].Way, AnyCalls(ways[at].Lines));
    }

    /// <summary>Creates the record. What is already open counts as known, so a city from another client doesn't announce the whole game as new.</summary>
    private void Begin()
    {
        var player = i.d.db["playerInfo"];
        if (!player.HasField("notice")) player.SetField("notice", XSONObject.obj);
        player["notice"].SetField(Record, XSONObject.obj);
        foreach (var line in lines) (line as Unlock)?.Know();
    }

    /// <summary>
    /// Announces everything that has opened at the same time in one message. If this includes a new part of the game, the message doesn't mention
    /// new slots in older parts, but these slots still get their marks.
    /// </summary>
    private void Tell()
    {
        if (opened.Exists(static unlock => unlock.from != "")) opened.RemoveAll(static unlock => unlock.from == "");
        u.celebrate(NameNew(opened), opened[0].sign, "success");
        opened.Clear();
    }

    /// <summary>What the given level of the palace will open, in words; "" for nothing.</summary>
    public string Promise(int palaceLv) =>
        lines?.OfType<Unlock>().Where(unlock => unlock.ComesWith(palaceLv)).ToList() is { Count: > 0 } coming ? NameNew(coming) : "";

    private string NameNew(List<Unlock> things) => i.lng.getText("NowOpen").Replace("[1]", string.Join(", ", things.Select(thing => i.lng.getText(thing.title))));

    private void Mark(SceneObject way, bool calls)
    {
        if (marks.TryGetValue(way, out var mark)) mark.Active = calls;
        else if (calls) marks.Add(way, Stage.Templates.Instantiate("WaitingMark", way));
    }

    private static bool AnyCalls(List<MarkedWay> lines)
    {
        for (var at = 0; at < lines.Count; at++)
            if (lines[at].calls) return true;
        return false;
    }
}
