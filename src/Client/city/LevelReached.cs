using Quorvel.Engine;
using SkiaSharp;

namespace Quorvel.Client;

/// <summary>A building has grown: a burst in its colour, and from the roof rises its new level with what that brings.</summary>
public class LevelReached : EndsWhenSpent
{
    [Scene] public Text level, gain;
    [Scene] public Particles burst;

    public void Show(int lv, string brings, SKColorF color)
    {
        gain.Value = brings;
        level.Value = i.lng.getText("LevelReached").Replace("[1]", lv.ToString());
        burst.Color = color;
    }
}
