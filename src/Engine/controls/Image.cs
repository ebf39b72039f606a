using System.Numerics;
using SkiaSharp;

namespace Quorvel.Engine;

public enum FillMode
{
    Horizontal,
    Vertical,
    Radial,
}

/// <summary>A sprite over the whole box, or over as much of it as <see cref="Fill"/> says.</summary>
public sealed class Image : Graphic
{
    private string spriteName = "";
    private float fill = 1;
    private FillMode fillMode;
    private bool fillReverse;
    private bool preserveAspect;

    /// <summary>Empty shows nothing.</summary>
    public string SpriteName { get => spriteName; set => Set(ref spriteName, value ?? ""); }

    /// <summary>0 shows nothing of it, 1 all.</summary>
    public float Fill { get => fill; set => Set(ref fill, value); }

    /// <summary>From the left, from below, or clockwise from the top.</summary>
    public FillMode FillMode { get => fillMode; set => Set(ref fillMode, value); }

    /// <summary>From the other side, or counter-clockwise.</summary>
    public bool FillReverse { get => fillReverse; set => Set(ref fillReverse, value); }

    /// <summary>Keeps the sprite's proportions, in the middle of the box.</summary>
    public bool PreserveAspect { get => preserveAspect; set => Set(ref preserveAspect, value); }

    /// <summary>A named value of the image's effect; 0 when it was never set.</summary>
    public float GetFloat(string property) => 0;

    public void SetFloat(string property, float value) { }

    public override void Draw(SKCanvas canvas, Vector2 size) { }

    private void Set<T>(ref T field, T value)
    {
        if (EqualityComparer<T>.Default.Equals(field, value)) return;
        field = value;
        Changed();
    }
}
