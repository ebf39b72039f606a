using Quorvel.Engine;
using SkiaSharp;

namespace Quorvel.Client;

/// <summary>Celebrates a building's new level: a burst in the building's color, and a text that names the level and what it brings.</summary>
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
