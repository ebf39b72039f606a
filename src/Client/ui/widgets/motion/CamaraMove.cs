using System.Numerics;
using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>Moves a camera over the ground with the arrow keys. The view stays within a rectangle that is turned by 45 degrees.</summary>
public class CamaraMove : GameBehaviour
{
    private const float Speed = 50;

    public Camera _camera;
    public float offSet, sqrt2 = 1.4142135f;

    /// <summary>The edges of the rectangle in which the view stays: the limits of z - x, and those of z + x.</summary>
    public float dx1 = -678.8225f, dx2 = 678.8225f, dz1 = -640, dz2 = 640;

    public override void OnFrame()
    {
        var (v, h) = (Stage.Keyboard.Vertical, Stage.Keyboard.Horizontal);
        var move = new Vector3(v + h, 0, v - h) * Speed * Stage.Clock.Step;
        if (move != default && cameraCollision(move)) _camera.Object.Position += move;
    }

    /// <summary>Whether the camera may make this move. A move that leads out of the rectangle is refused completely.</summary>
    public virtual bool cameraCollision(Vector3 move)
    {
        var (place, size) = (_camera.Object.Position + move, Stage.View.Height / 2 / _camera.Zoom);
        var (across, along, wide) = (place.Z - place.X, place.Z + place.X, size * _camera.Aspect * sqrt2);
        var (d1, d2, d3, d4) = (across + wide, across - wide, along + 2 * size, along - 2 * size);
        xDebug.Log($"delta1={d1}delta2={d2}delta3={d3}delta4={d4}");
        return d1 >= dx1 && d1 <= dx2 && d2 >= dx1 && d2 <= dx2 && d3 >= dz1 && d3 <= dz2 && d4 >= dz1 && d4 <= dz2;
    }
}
