namespace Quorvel.Client;

/// <summary>Keeps one secret key for this user of this machine. Both operations fail, and never ask the user, where the store isn't at hand.</summary>
public interface IKeyStore
{
    /// <summary>The stored key, or null when none was stored yet.</summary>
    byte[] read();

    void write(byte[] key);
}
