using Quorvel.Engine;
using SkiaSharp;

namespace Quorvel.Client;

/// <summary>A building has grown: a burst in its colour, and its new level rises from the roof.</summary>
public class LevelReached : EndsWhenSpent
{
    [Scene] public Text level;
    [Scene] public Particles burst;

    public void Show(int lv, SKColorF color)
    {
        level.Value = i.lng.getText("LevelReached").Replace("[1]", lv.ToString());
        burst.Color = color;
    }
}
