using System.Security.Cryptography;
using System.Text;
using Quorvel.Client;

namespace Quorvel.Server;

/// <summary>Enciphers what lies in the store and must not be read there. The key is a file beside it that only its owner can read.</summary>
internal sealed class Vault
{
    private const int NonceSize = 12;
    private const int TagSize = 16;

    private readonly byte[] key;

    /// <param name="isNew">Without a key, one is made. Beside an older world another key would open nothing.</param>
    public Vault(string path, bool isNew)
    {
        if (!isNew && !File.Exists(path)) Copies.Restore(path);
        var file = new KeyFile(path);
        key = file.read();
        if (key is not null) return;
        key = RandomNumberGenerator.GetBytes(32);
        file.write(key);
    }

    public string Seal(string text)
    {
        var plain = Encoding.UTF8.GetBytes(text);
        var whole = new byte[NonceSize + TagSize + plain.Length];
        RandomNumberGenerator.Fill(whole.AsSpan(0, NonceSize));
        using var aes = new AesGcm(key, TagSize);
        aes.Encrypt(whole.AsSpan(0, NonceSize), plain, whole.AsSpan(NonceSize + TagSize), whole.AsSpan(NonceSize, TagSize));
        return Convert.ToBase64String(whole);
    }

    public string Open(string text)
    {
        var whole = Convert.FromBase64String(text).AsSpan();
        var plain = new byte[whole.Length - NonceSize - TagSize];
        using var aes = new AesGcm(key, TagSize);
        aes.Decrypt(whole[..NonceSize], whole[(NonceSize + TagSize)..], whole[NonceSize..][..TagSize], plain);
        return Encoding.UTF8.GetString(plain);
    }
}
