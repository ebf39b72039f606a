namespace Quorvel.Engine;

/// <summary>Runs the layout groups that are affected by a change, the innermost first, so that each of them knows the size of its children.</summary>
public sealed partial class Stage
{
    /// <summary>
    /// How many times a layout group may run in one call of <see cref="Arrange"/>. It runs again if its box or a child has changed meanwhile.
    /// Without a limit, two groups that keep changing each other's size would hang the game.
    /// </summary>
    private const int MostLayoutRounds = 8;

    private readonly PriorityQueue<ILayoutGroup, int> layouts = new();
    private readonly Dictionary<ILayoutGroup, (bool Waiting, int Rounds)> layoutStates = [];
    private ILayoutGroup? arranging;

    /// <summary>
    /// Runs all layout groups that are waiting. Call this before anything that needs the final places, such as drawing or a pointer event.
    /// </summary>
    public void Arrange()
    {
        if (layouts.Count == 0 || arranging is not null) return;
        while (layouts.TryDequeue(out var layout, out _))
        {
            var rounds = layoutStates[layout].Rounds + 1;
            layoutStates[layout] = (false, rounds);
            if (layout.Object.Destroyed) continue;
            if (rounds > MostLayoutRounds)
            {
                Log.Error($"{layout.GetType().Name} on {layout.Object.Path} never settles");
                continue;
            }
            arranging = layout;
            try
            {
                layout.Arrange();
            }
            catch (Exception exception)
            {
                Log.Error($"{layout.GetType().Name} on {layout.Object.Path}", exception);
            }
        }
        arranging = null;
        layoutStates.Clear();
    }

    internal void LayoutLater(ILayoutGroup layout)
    {
        if (layout == arranging) return;
        var state = layoutStates.GetValueOrDefault(layout);
        if (state.Waiting) return;
        layoutStates[layout] = state with { Waiting = true };
        var depth = 0;
        for (var at = layout.Object; at is not null; at = at.Parent) depth++;
        layouts.Enqueue(layout, -depth);
    }
}
