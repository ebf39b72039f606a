using System.Security.Cryptography;
using System.Text;

namespace Quorvel.Client;

/// <summary>
/// Proves which session an unencrypted link belongs to. The code is computed from the time and
/// the session's key, which only the client and the server know.
/// </summary>
public static class SessionCode
{
    public static string Of(long time, byte[] key) => Convert.ToHexStringLower(HMACSHA256.HashData(key, Encoding.ASCII.GetBytes($"{time}")));

    public static bool Fits(string code, long time, byte[] key) => CryptographicOperations.FixedTimeEquals(Encoding.UTF8.GetBytes(code), Encoding.UTF8.GetBytes(Of(time, key)));
}
