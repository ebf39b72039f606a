using System.Numerics;
using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>Scatters trees over the middle of what the window shows.</summary>
public class AnimRandomTree : GameBehaviour
{
    public int maxTreeCount, minTreeCount;
    public float viewportRatio = 0.53f;

    /// <summary>The object to which the trees are added.</summary>
    public SceneObject buildingLayer;

    /// <summary>Adds trees. Those from earlier calls stay.</summary>
    public virtual void initTrees()
    {
        xDebug.Log($"Screen.width {Stage.View.Width}");
        xDebug.Log($"Screen.height {Stage.View.Height}");
        var (halfW, halfH) = ((int)MathF.Round(Stage.View.Width * viewportRatio / 2), (int)MathF.Round(Stage.View.Height * viewportRatio / 2));
        for (var left = Stage.Random.Next(minTreeCount, maxTreeCount); left > 0; left--)
        {
            var (x, y) = (Stage.Random.Next(-halfW, halfW), Stage.Random.Next(-halfH, halfH));
            xDebug.Log($"生成位置 x {x} y {y}");
            Stage.Templates.Instantiate("Objects/xmasTree", buildingLayer).Position = new Vector3(x, y, 0);
        }
    }
}
