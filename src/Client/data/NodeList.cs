using System.Collections;

namespace Quorvel.Client;

/// <summary>A view of a node's children, in order. It is empty for a node without children and for a missing node.</summary>
public readonly struct NodeList<T>(TreeNode<T>? node) : IReadOnlyList<T> where T : TreeNode<T>, new()
{
    public int Count => Math.Max(node?.Count ?? 0, 0);
    public T this[int index] => node[index];

    public Enumerator GetEnumerator() => new(node);
    IEnumerator<T> IEnumerable<T>.GetEnumerator() => GetEnumerator();
    IEnumerator IEnumerable.GetEnumerator() => GetEnumerator();

    public struct Enumerator(TreeNode<T>? node) : IEnumerator<T>
    {
        private int at = -1;

        public readonly T Current => node[at];
        readonly object IEnumerator.Current => Current;

        public bool MoveNext() => ++at < node?.Count;
        public void Reset() => at = -1;
        public readonly void Dispose() { }
    }
}
