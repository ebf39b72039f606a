using System.Buffers.Text;
using System.Security.Cryptography;
using System.Text;

namespace Quorvel.Client;

/// <summary>
/// The cipher for the secret parts of messages and for the game's files: AES in ECB mode, with a key of 16 bytes. The protocol fixes this mode, which doesn't
/// notice if somebody has changed the text. For anything new, use <see cref="SealedText"/>.
/// </summary>
public static class Cipher
{
    public static byte[] Encrypt(byte[] bytes, byte[] key)
    {
        using var aes = Aes.Create();
        aes.Key = key;
        return aes.EncryptEcb(bytes, PaddingMode.PKCS7);
    }

    public static byte[] Decrypt(byte[] bytes, byte[] key)
    {
        using var aes = Aes.Create();
        aes.Key = key;
        return aes.DecryptEcb(bytes, PaddingMode.PKCS7);
    }

    /// <summary>
    /// Encrypts a text and returns it as a line of Base64. The line is in a rented array, which the caller must return to its pool. The game
    /// stores megabytes at a time, and would stutter if it had to collect that much garbage.
    /// </summary>
    public static ArraySegment<byte> EncryptLine(ReadOnlySpan<char> text, byte[] key)
    {
        using var aes = Aes.Create();
        aes.Key = key;
        var plain = JobArrays<byte>.Pool.Rent(Encoding.UTF8.GetByteCount(text));
        try
        {
            var length = Encoding.UTF8.GetBytes(text, plain);
            var line = JobArrays<byte>.Pool.Rent(Base64.GetMaxEncodedToUtf8Length(aes.GetCiphertextLengthEcb(length, PaddingMode.PKCS7)) + 1);
            length = aes.EncryptEcb(plain.AsSpan(0, length), line, PaddingMode.PKCS7);
            Base64.EncodeToUtf8InPlace(line, length, out length);
            line[length] = (byte)'\n';
            return new ArraySegment<byte>(line, 0, length + 1);
        }
        finally
        {
            JobArrays<byte>.Pool.Return(plain);
        }
    }
}
