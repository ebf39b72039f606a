using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>Shows a number as a row of stars, for example the quality of soldiers or scrolls.</summary>
public static class Stars
{
    /// <summary>Lights the given number of stars; the others are empty.</summary>
    public static void Light(this Image[] stars, int count, string lit = "Lv", string empty = "LvEmpty")
    {
        for (var at = 0; at < stars.Length; at++)
            (stars[at].SpriteName, stars[at].Color) = at < count ? (lit, Pressable.Available) : (empty, Pressable.Unavailable);
    }

    /// <summary>Shows only the given number of stars.</summary>
    public static void Show(this SceneObject[] stars, int count)
    {
        for (var at = 0; at < stars.Length; at++) stars[at].Active = at < count;
    }
}
