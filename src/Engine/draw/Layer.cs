using System.Numerics;

namespace Quorvel.Engine;

/// <summary>
/// Draws its object and the object's children through a camera, above the layers with a lower <see cref="Order"/>. Without a camera, the layer is
/// a sheet of controls: its object fills the view, without any zoom.
/// </summary>
public sealed class Layer : Behaviour
{
    private int order;

    public Camera? Camera { get; set; }

    public int Order
    {
        get => order;
        set
        {
            order = value;
            if (Running) Stage.SortLayers();
        }
    }

    public override void OnEnabled()
    {
        Stage.AddLayer(this);
        Stage.View.Changed += FitView;
        FitView();
    }

    public override void OnDisabled()
    {
        Stage.RemoveLayer(this);
        Stage.View.Changed -= FitView;
    }

    public Matrix3x2 WorldToScreen()
    {
        var view = Stage.View;
        if (Camera is null) return Matrix3x2.Identity;
        var eye = Camera.Object.Position;
        return new Matrix3x2(Camera.Zoom, 0, 0, Camera.Zoom, view.Width / 2 - eye.X * Camera.Zoom, view.Height / 2 - eye.Y * Camera.Zoom);
    }

    private void FitView()
    {
        if (Camera is not null) return;
        var view = Stage.View;
        Object.LocalPosition = new Vector3(view.Width / 2, view.Height / 2, 0);
        Object.Size = new Vector2(view.Width, view.Height);
    }
}
