using System.Buffers;

namespace Quorvel.Client;

/// <summary>
/// Borrowed arrays for the texts of whole database parts. The shared pool would keep what a job returns for that job's own thread,
/// which ends with it. A save holds the texts of all parts at once.
/// </summary>
internal static class JobArrays<T>
{
    public static readonly ArrayPool<T> Pool = ArrayPool<T>.Create(maxArrayLength: 1 << 23, maxArraysPerBucket: 32);
}
