using System.Security.Cryptography;

namespace Quorvel.Server;

/// <summary>A password as the store keeps it: a salt and a hash. For passwords that players think up, the hash is slow to compute.</summary>
internal static class Password
{
    private const int Rounds = 100_000;
    private const int SaltSize = 16;

    /// <summary>The prefix that marks the hash of a random password.</summary>
    private const string Drawn = "drawn ";

    /// <summary>Returns a password of 64 random bits. Nobody can guess it, even with a fast hash, so guests needn't wait for a slow one.</summary>
    public static string Draw() => Convert.ToHexStringLower(RandomNumberGenerator.GetBytes(8));

    public static string Hash(string password, bool drawn = false)
    {
        var salt = RandomNumberGenerator.GetBytes(SaltSize);
        return (drawn ? Drawn : "") + Convert.ToBase64String([.. salt, .. Derive(password, salt, drawn)]);
    }

    /// <summary>Whether this is the hash of a random password. Such a password is checked at once.</summary>
    public static bool IsDrawn(string hash) => hash.StartsWith(Drawn, StringComparison.Ordinal);

    public static bool Fits(string password, string hash)
    {
        var drawn = IsDrawn(hash);
        var bytes = Convert.FromBase64String(drawn ? hash[Drawn.Length..] : hash).AsSpan();
        return CryptographicOperations.FixedTimeEquals(Derive(password, bytes[..SaltSize], drawn), bytes[SaltSize..]);
    }

    private static byte[] Derive(string password, ReadOnlySpan<byte> salt, bool drawn) =>
        Rfc2898DeriveBytes.Pbkdf2(password, salt, drawn ? 1 : Rounds, HashAlgorithmName.SHA512, 32);
}
