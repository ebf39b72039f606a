using System.Security.Cryptography;
using System.Text;

namespace Quorvel.Client;

/// <summary>A text that only the owner of its key can read, and that nobody can change unnoticed.</summary>
public static class SealedText
{
    public const int KeySize = 32;

    private const int NonceSize = 12, TagSize = 16;

    public static string seal(string text, byte[] key)
    {
        var plain = Encoding.UTF8.GetBytes(text);
        var whole = new byte[NonceSize + TagSize + plain.Length];
        var (nonce, tag, cipher) = parts(whole);
        RandomNumberGenerator.Fill(nonce);
        using var aes = new AesGcm(key, TagSize);
        aes.Encrypt(nonce, plain, cipher, tag);
        return Convert.ToBase64String(whole);
    }

    /// <summary>The plain text, or null if the sealed one is damaged or was sealed with a different key.</summary>
    public static string open(string text, byte[] key)
    {
        var whole = new byte[text.Length];
        if (!Convert.TryFromBase64String(text, whole, out var size) || size < NonceSize + TagSize) return null;
        var (nonce, tag, cipher) = parts(new(whole, 0, size));
        var plain = new byte[cipher.Count];
        try
        {
            using var aes = new AesGcm(key, TagSize);
            aes.Decrypt(nonce, cipher, tag, plain);
            return Encoding.UTF8.GetString(plain);
        }
        catch (AuthenticationTagMismatchException)
        {
            return null;
        }
    }

    private static (ArraySegment<byte> Nonce, ArraySegment<byte> Tag, ArraySegment<byte> Cipher) parts(ArraySegment<byte> whole) =>
        (whole[..NonceSize], whole.Slice(NonceSize, TagSize), whole[(NonceSize + TagSize)..]);
}
