using System.Numerics;

namespace Quorvel.Engine;

/// <summary>Where it stands: x to the right, y up, z away from the player; angles in degrees.</summary>
public sealed partial class SceneObject
{
    private Vector3 localPosition;
    private Vector3 localEuler;
    private Vector3 localScale = Vector3.One;
    private Matrix4x4 world = Matrix4x4.Identity;
    private bool worldStale = true;

    public Vector3 LocalPosition
    {
        get => localPosition;
        set
        {
            if (localPosition == value) return;
            localPosition = value;
            if (IsBox) anchoredPosition = new Vector2(value.X, value.Y) - AnchorPoint();
            PlaceChanged();
        }
    }

    /// <summary>Turned about z, then x, then y.</summary>
    public Vector3 LocalEuler
    {
        get => localEuler;
        set
        {
            if (localEuler == value) return;
            localEuler = value;
            PlaceChanged();
        }
    }

    public Vector3 LocalScale
    {
        get => localScale;
        set
        {
            if (localScale == value) return;
            localScale = value;
            PlaceChanged();
        }
    }

    public Vector3 Position
    {
        get => World.Translation;
        set => LocalPosition = Parent is not null && Matrix4x4.Invert(Parent.World, out var inverse)
            ? Vector3.Transform(value, inverse)
            : value;
    }

    /// <summary>From its own space to the world's.</summary>
    public ref readonly Matrix4x4 World
    {
        get
        {
            if (worldStale)
            {
                world = Matrix4x4.CreateScale(localScale);
                if (localEuler != Vector3.Zero)
                    world *= Matrix4x4.CreateRotationZ(float.DegreesToRadians(localEuler.Z))
                        * Matrix4x4.CreateRotationX(float.DegreesToRadians(localEuler.X))
                        * Matrix4x4.CreateRotationY(float.DegreesToRadians(localEuler.Y));
                world.Translation = localPosition;
                if (Parent is not null) world *= Parent.World;
                worldStale = false;
            }
            return ref world;
        }
    }

    private void PlaceChanged()
    {
        Stage.Invalidate();
        MarkWorldStale();
    }

    private void MarkWorldStale()
    {
        if (worldStale) return;
        worldStale = true;
        foreach (var child in children) child.MarkWorldStale();
    }
}
