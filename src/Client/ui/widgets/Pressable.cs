using Quorvel.Engine;
using SkiaSharp;

namespace Quorvel.Client;

/// <summary>Buttons with pictures, and whether they can be pressed now.</summary>
public static class Pressable
{
    /// <summary>A color that stands for "not available". It is never drawn itself: <see cref="CodeColors"/> replaces it.</summary>
    public static readonly SKColorF Unavailable = new(0, 1, 1, 1);

    public static readonly SKColorF Available = new(1, 1, 1, 1);

    /// <summary>Sets whether the button can be pressed, and grays it if it can't.</summary>
    public static void Allow(this SceneObject button, bool allowed)
    {
        button.Get<Button>().Interactable = allowed;
        button.Get<Image>()?.Color = allowed ? Available : Unavailable;
    }

    /// <summary>
    /// Sets whether the button can be pressed, and makes it invisible if it can't. This is for screens that explain elsewhere why it can't.
    /// The button keeps its place, so that the guide can point there.
    /// </summary>
    public static void AllowOrClear(this SceneObject button, bool allowed, string style = "steel")
    {
        var control = button.Get<Button>();
        control.Style = style;
        button.Allow(allowed);
        if (!allowed) control.Style = "";
        foreach (var child in button.Children) child.Get<Text>()?.Instead = allowed ? null : "";
    }
}
