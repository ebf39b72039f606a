using System.Security.Cryptography;
using Quorvel.Client;

namespace Quorvel.Server;

/// <summary>Encrypts the secrets in the server's <see cref="Store"/>. The key has a file of its own, which only the file's owner can read.</summary>
internal sealed class Vault
{
    private readonly byte[] key;

    /// <param name="sample">
    /// A text that was sealed with the key; null if nothing has been sealed yet. Only in that case may a missing key be replaced by a new one.
    /// </param>
    public Vault(string path, string? sample)
    {
        if (sample is null && !File.Exists(path)) new KeyFile(path).write(RandomNumberGenerator.GetBytes(SealedText.KeySize));
        Rescue.Mend(path, [], FaultOf);
        key = new KeyFile(path).read();

        string? FaultOf(string file) => new KeyFile(file).read() is var key && key.Length != SealedText.KeySize ? "is damaged"
            : sample is not null && SealedText.open(sample, key) is null ? "isn't the key of this world" : null;
    }

    public void Save(string path) => new KeyFile(path).write(key);

    public string Seal(string text) => SealedText.seal(text, key);

    public string Open(string text) => SealedText.open(text, key) ?? throw new CryptographicException("The text was sealed with a different key.");
}
