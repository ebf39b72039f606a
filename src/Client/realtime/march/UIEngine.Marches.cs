using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>Texts about places and marches of the battle map.</summary>
public partial class UIEngine
{
    /// <summary>Whether a place is a rally point: troops from the camp arrive there, and nobody can attack it.</summary>
    public static bool isRallyPoint(string locationID) =>
        locationID is not null && (locationID.Contains("rally", StringComparison.Ordinal) || locationID.Contains("Rally", StringComparison.Ordinal));

    /// <summary>How long a march takes, in words.</summary>
    public string getMarchText(long time) => time < Minute ? time / Second + text("Sec") : getReadableTime((int)(time / Second));

    public string getPlaceName(string locationID) => text(locationID == "camp" ? "Camp" : locationID ?? "");
}

/// <summary>Fills lists of marches. Their rows already exist, and only as many as needed are shown.</summary>
public static class MarchLists
{
    /// <summary>
    /// Shows the player's marches to a place, then those of his brotherhood. Until the list is closed, no row may move under his pointer: a march
    /// that is over keeps its row, and new ones come last. When the list is full, a new march takes the row of one that is over. Returns how many
    /// rows are shown.
    /// </summary>
    /// <param name="place">What everybody sees of the place. The army that is fighting there is no longer on its way.</param>
    public static int ShowMarches(this List<RTSMarchElement> rows, XSONObject place, XSONObject ownPlace, XSONObject broPlace)
    {
        var marches = new OrderedDictionary<string, XSONObject>();
        foreach (var known in (ReadOnlySpan<XSONObject>)[ownPlace.At("marchData"), broPlace.At("marchData")])
            foreach (var id in known.Keys()) marches[id] = known[id];
        marches.Remove(place.Text("fight"));
        foreach (var row in rows)
            if (row.Object.Active)
            {
                row.isOver = !marches.Remove(row.umid, out var march);
                if (!row.isOver) row.marchInfo = march;
                row.updateUI();
            }
        foreach (var (id, march) in marches)
        {
            if ((rows.Find(static row => !row.Object.Active) ?? rows.Find(static row => row.isOver)) is not { } row) break;
            (row.umid, row.marchInfo, row.isOver) = (id, march, false);
            row.Object.Active = true;
            row.updateUI();
        }
        return rows.Count(static row => row.Object.Active);
    }

    /// <summary>Hides all rows, so that the list is filled from the beginning when it is opened again.</summary>
    public static void Close(this List<RTSMarchElement> rows)
    {
        foreach (var row in rows) row.Object.Active = false;
    }
}
