using System.Security.Cryptography;

namespace Quorvel.Client;

/// <summary>The one cipher of the game's links and files: AES under a key of 16 bytes, block by block.</summary>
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
}
