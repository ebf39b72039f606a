using System.Security.Cryptography;
using Quorvel.Client;

namespace Quorvel.Server;

/// <summary>Enciphers what lies in the store and must not be read there. The key is a file beside it that only its owner can read.</summary>
internal sealed class Vault
{
    private readonly byte[] key;

    /// <param name="sample">Something that the store's key has sealed. Without any, a lost key is made anew: there is nothing that it would have to open.</param>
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

    public string Open(string text) => SealedText.open(text, key) ?? throw new CryptographicException("The key beside the store is not the one that this was sealed with.");
}
