namespace Quorvel.Engine;

public sealed partial class ScrollView
{
    private const float BarWidth = 8;

    private ScrollBar? horizontalBar;
    private ScrollBar? verticalBar;
    private bool showingBars;

    /// <summary>
    /// The horizontal bar, shown while there is something to scroll. The view makes one when it is first needed, unless one has been set.
    /// </summary>
    public ScrollBar? HorizontalBar
    {
        get => horizontalBar;
        set => Use(ref horizontalBar, value, vertical: false);
    }

    /// <summary>
    /// The vertical bar, shown while there is something to scroll. The view makes one when it is first needed, unless one has been set.
    /// </summary>
    public ScrollBar? VerticalBar
    {
        get => verticalBar;
        set => Use(ref verticalBar, value, vertical: true);
    }

    /// <summary>If false, the view makes no bars of its own.</summary>
    public bool Bars { get; set; } = true;

    private void Use(ref ScrollBar? bar, ScrollBar? value, bool vertical)
    {
        if (bar is not null) bar.Changed -= vertical ? OnVerticalBar : OnHorizontalBar;
        bar = value;
        if (bar is null) return;
        bar.Vertical = vertical;
        bar.Changed += vertical ? OnVerticalBar : OnHorizontalBar;
        Object?.LayoutChanged();
    }

    private void OnVerticalBar(float value)
    {
        if (!showingBars) VerticalPosition = value;
    }

    private void OnHorizontalBar(float value)
    {
        if (!showingBars) HorizontalPosition = value;
    }

    private void ShowBars()
    {
        if (showingBars || Content is not { } moves) return;
        showingBars = true;
        var room = Room;
        if (Bars && room.Y > 0 && verticalBar is null) VerticalBar = MakeBar("(verticalBar)");
        if (Bars && room.X > 0 && horizontalBar is null) HorizontalBar = MakeBar("(horizontalBar)");
        Show(verticalBar, room.Y, Object.Height / moves.Height, VerticalPosition);
        Show(horizontalBar, room.X, Object.Width / moves.Width, HorizontalPosition);
        showingBars = false;
    }

    private static void Show(ScrollBar? bar, float room, float share, float position)
    {
        if (bar is null) return;
        bar.Object.Active = room > 0;
        if (room <= 0) return;
        bar.Share = share;
        bar.Value = position;
    }

    private ScrollBar MakeBar(string name)
    {
        var item = new SceneObject(Stage, name, Object);
        if (name == "(verticalBar)") item.PlaceBox(Object.Width - BarWidth, 0, BarWidth, Object.Height, new Anchor(new(1, 0), new(1, 1)));
        else item.PlaceBox(0, Object.Height - BarWidth, Object.Width, BarWidth, new Anchor(new(0, 0), new(1, 0)));
        return item.Add<ScrollBar>();
    }
}
