using System.Numerics;

namespace Quorvel.Engine;

/// <summary>The object's place: x to the right, y up, z away from the player. Angles are in degrees.</summary>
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

    /// <summary>The object's rotation, first about z, then x, then y. The angles that are returned are at least 0 and less than 360.</summary>
    public Vector3 LocalEuler
    {
        get => localEuler;
        set
        {
            value = new Vector3(Turn(value.X), Turn(value.Y), Turn(value.Z));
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
        set
        {
            if (Parent is not null && Matrix4x4.Invert(Parent.World, out var inverse)) value = Vector3.Transform(value, inverse);
            LocalPosition = Mirrored ? OtherSide(value) : value;
        }
    }

    /// <summary>
    /// The direction of the object's z axis, in its parent's coordinates and with a length of 1. Setting it turns the object that way and keeps
    /// it upright.
    /// </summary>
    public Vector3 Forward
    {
        get => Vector3.TransformNormal(Vector3.UnitZ, Rotation);
        set
        {
            if (value == Vector3.Zero) return;
            var level = MathF.Sqrt(value.X * value.X + value.Z * value.Z);
            LocalEuler = new Vector3(float.RadiansToDegrees(MathF.Atan2(-value.Y, level)), float.RadiansToDegrees(MathF.Atan2(value.X, value.Z)), 0);
        }
    }

    private Matrix4x4 Rotation =>
        Matrix4x4.CreateRotationZ(float.DegreesToRadians(localEuler.Z))
        * Matrix4x4.CreateRotationX(float.DegreesToRadians(localEuler.X))
        * Matrix4x4.CreateRotationY(float.DegreesToRadians(localEuler.Y));

    /// <summary>Converts the object's own coordinates to those of the world.</summary>
    public ref readonly Matrix4x4 World
    {
        get
        {
            if (worldStale)
            {
                var mirrored = Mirrored;
                world = Matrix4x4.CreateScale(localScale);
                if (localEuler != Vector3.Zero) world *= mirrored ? Matrix4x4.Transpose(Rotation) : Rotation;
                world.Translation = mirrored ? OtherSide(localPosition) : localPosition;
                if (Parent is not null) world *= Parent.World;
                worldStale = false;
            }
            return ref world;
        }
    }

    private static float Turn(float angle)
    {
        if (angle is >= 0 and < 360) return angle;
        angle -= 360 * MathF.Floor(angle / 360);
        return angle < 360 ? angle : 0;
    }

    private void PlaceChanged()
    {
        Redraw();
        MarkWorldStale();
    }

    private void MarkWorldStale()
    {
        if (worldStale) return;
        worldStale = true;
        foreach (var child in children) child.MarkWorldStale();
    }
}
