using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>Places and marches of the battle map in lists.</summary>
public partial class UIEngine
{
    /// <summary>Troops gather there. They come from the camp, and nobody can be attacked there.</summary>
    public static bool isRallyPoint(string locationID) =>
        locationID is not null && (locationID.Contains("rally", StringComparison.Ordinal) || locationID.Contains("Rally", StringComparison.Ordinal));

    /// <summary>How long a march takes, in words.</summary>
    public string getMarchText(long time) => time < Minute ? time / Second + text("Sec") : getReadableTime((int)(time / Second));

    public string getPlaceName(string locationID) => text(locationID == "camp" ? "Camp" : locationID ?? "");
}

/// <summary>Lists whose rows are there already, and show as many marches or armies as there are.</summary>
public static class MarchLists
{
    /// <summary>Shows the player's marches to a place, then those of his brotherhood. Returns how many there are.</summary>
    public static int ShowMarches(this List<RTSMarchElement> rows, XSONObject ownPlace, XSONObject broPlace)
    {
        var at = 0;
        foreach (var marches in (ReadOnlySpan<XSONObject>)[ownPlace.At("marchData"), broPlace.At("marchData")])
            for (var march = 0; march < (marches?.Count ?? 0) && at < rows.Count; march++)
            {
                var row = rows[at++];
                (row.umid, row.marchInfo) = (marches.keys[march], marches[march]);
                row.Object.Active = true;
                row.updateUI();
            }
        for (var left = at; left < rows.Count; left++) rows[left].Object.Active = false;
        return at;
    }
}
