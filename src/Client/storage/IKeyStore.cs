namespace Quorvel.Client;

/// <summary>
/// Keeps one secret key for this user of this machine. If the store is locked or missing, both methods throw. They never ask the user to unlock it.
/// </summary>
public interface IKeyStore
{
    /// <summary>The stored key, or null if none has been stored yet.</summary>
    byte[] read();

    void write(byte[] key);

    /// <summary>The key of the text that says what helps a player whose password can't be read.</summary>
    string help => "AccountLocked";
}
