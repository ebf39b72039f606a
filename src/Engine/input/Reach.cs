namespace Quorvel.Engine;

/// <summary>Whether the player can press an object.</summary>
public sealed partial class SceneObject
{
    /// <summary>The reason why a press on the object's middle wouldn't reach it ("is covered by ..."), or null if it would.</summary>
    public string? OutOfReach
    {
        get
        {
            for (var at = this; at.Parent is not null; at = at.Parent)
                if (!at.Active) return at == this ? "is hidden" : $"is hidden with {at.Name}";
            Stage.Arrange();
            var point = ScreenPoint();
            var view = Stage.View;
            if (point.X < 0 || point.Y < 0 || point.X >= view.Width || point.Y >= view.Height) return $"lies outside the view, at {point.X:0} {point.Y:0}";
            var top = Stage.At(point);
            if (top is null) return "lets presses through";
            // A part of a control, such as a button's text, is within reach if a press on it reaches the control.
            return top.IsBelow(this) || (IsBelow(top) && top.Get<Control>() is not null) ? null : $"is covered by {top.Path}";
        }
    }
}
