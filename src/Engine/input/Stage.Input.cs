/*
 * Creates each helper on first access and then returns the same one, so its state lasts between
 * events.
 */
namespace Quorvel.Engine;

/// <summary>The stage's pointer and keyboard.</summary>
public sealed partial class Stage
{
    public Pointer Pointer => field ??= new Pointer(this);

    public Keyboard Keyboard => field ??= new Keyboard(this);

    internal Overlaps Overlaps => field ??= new Overlaps(this);
}
