using System.Security.Cryptography;

namespace Quorvel.Server;

/// <summary>A password as the store keeps it: a salt and a slow hash.</summary>
internal static class Password
{
    private const int Rounds = 100_000;
    private const int SaltSize = 16;

    public static string Hash(string password)
    {
        var salt = RandomNumberGenerator.GetBytes(SaltSize);
        return Convert.ToBase64String([.. salt, .. Derive(password, salt)]);
    }

    public static bool Fits(string password, string hash)
    {
        var bytes = Convert.FromBase64String(hash).AsSpan();
        return CryptographicOperations.FixedTimeEquals(Derive(password, bytes[..SaltSize]), bytes[SaltSize..]);
    }

    private static byte[] Derive(string password, ReadOnlySpan<byte> salt) =>
        Rfc2898DeriveBytes.Pbkdf2(password, salt, Rounds, HashAlgorithmName.SHA512, 32);
}
