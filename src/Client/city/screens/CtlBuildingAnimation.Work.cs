using System.Numerics;
using Quorvel.Engine;
using SkiaSharp;

namespace Quorvel.Client;

/// <summary>How a building looks while a level is being built: it has scaffolding, dust falls from it, and its colors shimmer.</summary>
public partial class CtlBuildingAnimation
{
    private static readonly SKColorF Colliding = new(0.8f, 0.1f, 0.05f, 1), Free = new(0.75f, 1, 0.7f, 1);

    /// <summary>The scaffolding, and the dust that falls from it.</summary>
    public SceneObject buildingAnimation, falldownAnimation;

    /// <summary>The shimmer's present color.</summary>
    public SKColorF color;

    private Vector3 hue;
    private Vector4 seeds;

    private void beginWork()
    {
        if (buildingAnimation is not null) return;
        var random = Stage.Random;
        hue = new Vector3(tenthToOne(), tenthToOne(), tenthToOne());
        seeds = 100 * new Vector4(random.NextSingle(), random.NextSingle(), random.NextSingle(), random.NextSingle());
        buildingAnimation = addEffect("Building");
        falldownAnimation = addEffect("Falldown");

        float tenthToOne() => 0.1f + 0.9f * random.NextSingle();
    }

    private void endWork()
    {
        buildingAnimation?.Destroy();
        falldownAnimation?.Destroy();
        buildingAnimation = falldownAnimation = null;
    }

    private void shimmer()
    {
        beginWork();
        if (!isMoving && !Stage.Clock.IsCalmFrame) return;
        // All these waves begin anew together after this time. Without that, a float would lose the seconds' fractions in a game that stays open for weeks.
        var s = (float)(Stage.Clock.Seconds % (12 * Math.PI));
        var (sin, cos) = (MathF.Abs(MathF.Sin(s)), MathF.Abs(MathF.Cos(s)));
        var t1 = MathF.Sin(s + seeds.X) * 0.5f + 0.7f;
        var t2 = MathF.Sin(s * 0.5f + seeds.Y) / 3 + 1;
        var t3 = MathF.Sin(2 * s + seeds.Z) * 0.5f + 0.7f;
        var alpha = MathF.Sin(seeds.W + s / 3) / 5 + 0.7f;
        color = new SKColorF(hue.X * t1 * sin + 0.01f, hue.Y * t2 * cos, hue.Z * t3 * sin, alpha);
        // While the building is being moved, it has a tint only where it can't stand.
        activeSprite.Color = isColliding ? Colliding.WithAlpha(alpha)
            : isMoving ? Pressable.Available.WithAlpha(light(alpha))
            : new SKColorF(tint(color.Red), tint(color.Green), tint(color.Blue), light(alpha));

        // The building stays almost opaque. Otherwise the player could hardly see what is being built.
        static float light(float part) => 0.6f + 0.4f * part;
        // Stone walls stay gray: more color would paint them pink.
        static float tint(float part) => 0.85f + 0.15f * part;
    }

    /// <summary>Lets the player see and hear that a level is finished.</summary>
    private void celebrate()
    {
        Stage.Sound.PlayOnce("success");
        anim.Play("Grown");
        addEffect("Finished").Get<LevelReached>().Show(buildLv, u.getLevelGain(buildingPointer), u.getBuildingColor(buildType));
    }

    private SceneObject addEffect(string name) => Stage.Templates.Instantiate("Art/Buildings/" + name, Object);
}
