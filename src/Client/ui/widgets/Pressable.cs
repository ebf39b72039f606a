using Quorvel.Engine;
using SkiaSharp;

namespace Quorvel.Client;

/// <summary>Buttons with pictures, and whether they can be pressed now.</summary>
public static class Pressable
{
    /// <summary>The code colour of all that isn't available.</summary>
    public static readonly SKColorF Unavailable = new(0, 1, 1, 1);

    public static readonly SKColorF Available = new(1, 1, 1, 1);

    /// <summary>Greys the button, too, when it can't be pressed.</summary>
    public static void Allow(this SceneObject button, bool allowed)
    {
        button.Get<Button>().Interactable = allowed;
        button.Get<Image>()?.Color = allowed ? Available : Unavailable;
    }
}
