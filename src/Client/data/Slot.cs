using System.Runtime.CompilerServices;

namespace Quorvel.Client;

/// <summary>
/// A child's place in its parent. A text, number, boolean or null is stored in the slot itself, and becomes a node only when somebody asks
/// for that node. This saves many nodes: most of a big tree is never asked for, and printing and copying need no nodes.
/// </summary>
internal struct Slot
{
    /// <summary>A node, a text, or a <see cref="Mark"/> for a number, a boolean or null. It is null only in an empty slot.</summary>
    public object? Value;

    public long Number;

    public sealed class Mark(TreeNode.Type type, bool whole = false, bool truth = false)
    {
        public readonly TreeNode.Type Type = type;
        public readonly bool Whole = whole, Truth = truth;
    }

    public static readonly Slot Null = new() { Value = new Mark(TreeNode.Type.NULL) };
    public static readonly Slot True = new() { Value = new Mark(TreeNode.Type.BOOL, truth: true) };
    public static readonly Slot False = new() { Value = new Mark(TreeNode.Type.BOOL) };
    private static readonly Mark whole = new(TreeNode.Type.NUMBER, whole: true), rounded = new(TreeNode.Type.NUMBER), noText = new(TreeNode.Type.STRING);

    public static Slot Of(TreeNode? node) => new() { Value = node };
    public static Slot Of(string? text) => new() { Value = text ?? (object)noText };
    public static Slot Of(bool truth) => truth ? True : False;
    public static Slot Of(long stored, bool isWhole) => new() { Value = isWhole ? whole : rounded, Number = stored };

    public readonly bool IsEmpty => Value == null;

    public readonly TreeNode? Node
    {
        [MethodImpl(MethodImplOptions.AggressiveInlining)]
        get
        {
            var value = Value;
            return value == null || value.GetType() == typeof(string) || value.GetType() == typeof(Mark) ? null : Unsafe.As<TreeNode>(value);
        }
    }

    public readonly TreeNode.Type Type => Value switch { string => TreeNode.Type.STRING, Mark mark => mark.Type, null => TreeNode.Type.NULL, _ => Node.type };
    public readonly string? Text => Value as string ?? Node?._str;
    public readonly long Stored => Node is { } node ? node._n : Number;
    public readonly bool Truth => Value is Mark mark ? mark.Truth : Node is { _b: true };
    public readonly bool Whole => Value is Mark mark ? mark.Whole : Node is { useInt: true };
}
