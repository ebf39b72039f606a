namespace Quorvel.Client;

/// <summary>Numbers are masked in memory: what is stored is the plain number XORed with a key.</summary>
public sealed partial class XSONObject
{
    private static readonly Lock keyGate = new();
    private static long clientKey, serverKey;

    /// <summary>Setting a new key waits until all work under <see cref="KeepKey"/> is done.</summary>
    public static long memkey
    {
        get => Volatile.Read(ref clientKey);
        set { lock (keyGate) Volatile.Write(ref clientKey, value); }
    }

    public static long svrkey { get => Volatile.Read(ref serverKey); set => Volatile.Write(ref serverKey, value); }

    /// <summary>Whether the node's number is masked with the server's key instead of the client's.</summary>
    public bool svr => server;

    internal override long Key => server ? svrkey : memkey;

    public long encode(long number) => number ^ Key;
    public long encode(float number) => Whole(number) ^ Key;
    public long encode(double number) => Whole(number) ^ Key;
    public long decode(long number) => number ^ Key;

    /// <summary>The number without its mask.</summary>
    public Value GetNumber() => new(decode(n));

    public void SetNumber(long val) => n = encode(val);

    /// <summary>Adds to the number, which never falls below zero.</summary>
    public void IncNumber(long val) => SetNumber(Math.Max(0, unchecked(decode(n) + val)));

    /// <summary>
    /// Runs the server's work on masked trees. The game may run in the same process, and can't change the key until the work is done. So the
    /// work must never wait for the game, which may be waiting to change the key.
    /// </summary>
    public static T KeepKey<T>(Func<T> work)
    {
        lock (keyGate) return work();
    }

    public static Value Encode(long number) => new(number ^ memkey);
    public static Value Encode(float number) => new((long)number ^ memkey);
    public static Value Encode(double number) => new((long)number ^ memkey);
    public static Value Decode(long number) => new(number ^ memkey);
}
