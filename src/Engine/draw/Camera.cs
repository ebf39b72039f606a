using System.Numerics;

namespace Quorvel.Engine;

/// <summary>Looks along z at the layers that use it. The middle of the view shows the place where the camera's object is.</summary>
public sealed class Camera : Behaviour
{
    private float zoom = 1;

    /// <summary>The number of screen units per world unit.</summary>
    public float Zoom
    {
        get => zoom;
        set
        {
            if (zoom == value) return;
            zoom = value;
            Object?.Stage.Invalidate();
        }
    }

    /// <summary>The width of the view, in screen units rather than device pixels.</summary>
    public float PixelWidth => Stage.View.Width;

    public float PixelHeight => Stage.View.Height;

    public float Aspect => PixelWidth / PixelHeight;

    public Vector3 WorldToScreen(Vector3 point)
    {
        var eye = Object.Position;
        return new Vector3((point.X - eye.X) * zoom + PixelWidth / 2, (point.Y - eye.Y) * zoom + PixelHeight / 2, point.Z - eye.Z);
    }

    public Vector3 ScreenToWorld(Vector3 point)
    {
        var eye = Object.Position;
        return new Vector3((point.X - PixelWidth / 2) / zoom + eye.X, (point.Y - PixelHeight / 2) / zoom + eye.Y, point.Z + eye.Z);
    }
}
