using System.Numerics;
using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>How the game itself moves the view, so that the player sees what matters.</summary>
public partial class CityCamera
{
    /// <summary>The place to which the game is moving the view; null if it isn't moving it.</summary>
    private Vector2? goal;

    /// <summary>Where the player left the view before the game moved it. It is forgotten as soon as he moves the view himself.</summary>
    private Vector2? home;

    /// <summary>Whether the player has dragged or zoomed the land himself. Until he does, the view zooms out by itself as the city grows.</summary>
    private bool isChosen;

    /// <summary>Shows the city at its normal size, or zooms out all the way if some buildings wouldn't be in view.</summary>
    public void ShowAll(SceneObject buildings)
    {
        isChosen = false;
        wish = Fits(buildings, Eye, 1) ? 1 : levels[0];
        Keep();
    }

    /// <summary>Whether every building is in view, with its name above the main buttons and most of its roof below the top bar.</summary>
    private bool Fits(SceneObject buildings, Vector2 eye, float zoom)
    {
        const float Top = 50, Foot = 87;
        var half = new Vector2(Stage.View.Width, Stage.View.Height) / 2 / zoom;
        foreach (var building in buildings.Children)
        {
            var (place, size) = (new Vector2(building.Position.X, building.Position.Y) - eye, building.Size);
            if (MathF.Abs(place.X) + size.X / 4 > half.X || place.Y + size.Y / 5 > half.Y - Top / zoom || place.Y - size.Y / 2 < Foot / zoom - half.Y) return false;
        }
        return true;
    }

    /// <summary>Moves the view just far enough that the given part of the land is clear of the window's edges and the main controls.</summary>
    public void Bring(Vector2 low, Vector2 high)
    {
        const float Top = 100;
        var wanted = Seeing(low, high, Eye, Top);
        if (wanted != Eye) home ??= Eye;
        goal = wanted == Eye ? null : wanted;
        momentum.Stop();
    }

    /// <summary>Goes back to where the player left the view, but keeps the given part of the land in view.</summary>
    public void Return((Vector2 Low, Vector2 High)? seen)
    {
        // The top bar may cover the space above a roof, where there is nothing to see.
        const float Top = 32;
        var before = home ?? Eye;
        if (!isChosen && wish == 1 && !Fits(u.buildingUIRoot, before, 1) && Fits(u.buildingUIRoot, before, levels[0]))
        {
            pointer = new Vector2(Stage.View.Width, Stage.View.Height) / 2;
            below = At(pointer);
            zoom = Nearest(wish = levels[0]);
        }
        goal = seen is var (low, high) ? Seeing(low, high, before, Top) : before;
        momentum.Stop();
    }

    private Vector2 Seeing(Vector2 low, Vector2 high, Vector2 from, float top)
    {
        const float Edge = 12, Right = 164;
        var half = new Vector2(Stage.View.Width, Stage.View.Height) / 2;
        var last = low + (half - new Vector2(Edge)) / zoom;
        var wanted = Vector2.Min(Vector2.Max(from, high - (half - new Vector2(Right, top)) / zoom), last);
        // If the view can't move far enough to the right, it moves up until this part of the land is below the column of displays on that side.
        var (beside, below) = (KeptOnLand(wanted).X + (half.X - CtlBackLayer.Column.X) / zoom, high.Y - (half.Y - CtlBackLayer.Column.Y) / zoom);
        return high.X > beside ? wanted with { Y = Math.Min(Math.Max(wanted.Y, below), last.Y) } : wanted;
    }

    private void GoOn(Vector2 to, float seconds)
    {
        var before = Eye;
        var left = (to - before) * MathF.Pow(Haste, seconds);
        Move(to - before - (left.LengthSquared() < 0.25f ? default : left));
        // The view may reach the land's edge before the goal.
        if (Eye == before || Eye == to) goal = null;
    }
}
