using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>Fills the lists of the rankings with rows.</summary>
public static class RankPool
{
    private const int Longest = 50;

    /// <summary>Shows a list from the server's last reply. If the reply doesn't have this list, the rows stay as they are.</summary>
    public static void Show<T>(this List<T> rows, SceneObject list, string template, BSONObject entries, int longest = Longest) where T : RankRow
    {
        if (entries is null) return;
        rows.Show(list, template, Math.Min(entries.Count, longest), static (row, at) =>
        {
            row.rankIndex = at;
            row.updateUI();
        });
    }

    /// <summary>Shows the brotherhoods whose cities are worth the most. These rows update themselves from then on.</summary>
    public static void Show(this List<CtlWWRankBrotherhoodItem> rows, SceneObject list, XSONObject ranking) =>
        rows.Show(list, "RankConqueror", Math.Min(ranking.Count, Longest), static (row, at) => (row.index, row.allowUpdate, row.allowShow) = (at, true, false));
}
