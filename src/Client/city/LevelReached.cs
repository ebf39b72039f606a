using Quorvel.Engine;
using SkiaSharp;

namespace Quorvel.Client;

/// <summary>A building has grown: a burst in its color, and the new level rises from the roof together with what it has raised.</summary>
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
