using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>The rows of a list whose length changes. A row is made when it is first needed, and hidden while the list is too short for it.</summary>
public static class RowPool
{
    /// <param name="template">What a row is made from: a template of the list's own screen, or a file.</param>
    /// <param name="fill">Fills a row with the entry at its place.</param>
    public static void Show<T>(this List<T> rows, SceneObject list, string template, int places, Action<T, int> fill) where T : Behaviour
    {
        while (rows.Count < places) rows.Add(list.Stage.Templates.Instantiate(template, list).Get<T>());
        for (var at = 0; at < rows.Count; at++)
        {
            if (at < places) fill(rows[at], at);
            rows[at].Object.Active = at < places;
        }
    }
}
