using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>A row of soldiers in an army's list.</summary>
public static class SoldierRow
{
    /// <summary>
    /// Makes the row pale and hides its stars if the army has no soldiers of this type. Numbers that turn pale on their own at 0 are left as they are.
    /// </summary>
    public static void ShowPresence(this SceneObject row, Image[] stars, bool present)
    {
        stars[0].Object.Parent.Active = present;
        foreach (var part in row.Children)
            if (part.Get<Graphic>() is { } shown and not Text { PaleZeros: true }) shown.Alpha = present ? 1 : shown is Text ? 0.7f : 0.45f;
    }
}
