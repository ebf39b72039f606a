using System.Buffers;

namespace Quorvel.Client;

/// <summary>
/// Borrowed arrays for the texts of whole database parts. The shared pool would keep a returned array for the thread that returned it,
/// but a job's thread ends with the job. This pool is large, because a save holds the texts of all parts at the same time.
/// </summary>
internal static class JobArrays<T>
{
    public static readonly ArrayPool<T> Pool = ArrayPool<T>.Create(maxArrayLength: 1 << 23, maxArraysPerBucket: 32);
}
