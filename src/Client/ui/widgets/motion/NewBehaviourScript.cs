using System.Numerics;

namespace Quorvel.Client;

/// <summary>Moves its object with the arrow keys: forward and back, right and left.</summary>
public class NewBehaviourScript : GameBehaviour
{
    /// <summary>Units a second.</summary>
    public int speed = 10;

    public override void OnFrame()
    {
        var way = new Vector3(Stage.Keyboard.Horizontal, 0, Stage.Keyboard.Vertical) * speed * Stage.Clock.Step;
        if (way != default) Object.Position = Vector3.Transform(way, Object.World);
    }
}
