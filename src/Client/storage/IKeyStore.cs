namespace Quorvel.Client;

/// <summary>
/// Keeps one secret key for this user of this machine. If the store isn't available, both methods throw instead of asking the user.
/// </summary>
public interface IKeyStore
{
    /// <summary>The stored key, or null when none was stored yet.</summary>
    byte[] read();

    void write(byte[] key);
}
