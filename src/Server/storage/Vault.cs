using System.Security.Cryptography;
using Quorvel.Client;

namespace Quorvel.Server;

/// <summary>Enciphers what lies in the store and must not be read there. The key is a file beside it that only its owner can read.</summary>
internal sealed class Vault
{
    private readonly byte[] key;

    /// <param name="isNew">Without a key, one is made. Beside an older world another key would open nothing.</param>
    public Vault(string path, bool isNew)
    {
        if (!isNew && !File.Exists(path)) Copies.Restore(path);
        var file = new KeyFile(path);
        key = file.read();
        if (key is not null) return;
        key = RandomNumberGenerator.GetBytes(SealedText.KeySize);
        file.write(key);
    }

    public string Seal(string text) => SealedText.seal(text, key);

    public string Open(string text) => SealedText.open(text, key) ?? throw new CryptographicException("The key beside the store is not the one that this was sealed with.");
}
