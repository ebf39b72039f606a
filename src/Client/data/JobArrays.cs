using System.Buffers;

namespace Quorvel.Client;

/// <summary>
/// Lends arrays for long texts, such as those of whole database parts. .NET's shared pool would lose many of them: it keeps a returned array
/// for the thread that returned it, and the thread of a background job ends with the job. This pool is large, because a save holds the texts
/// of all parts at the same time.
/// </summary>
internal static class JobArrays<T>
{
    public static readonly ArrayPool<T> Pool = ArrayPool<T>.Create(maxArrayLength: 1 << 23, maxArraysPerBucket: 32);
}
