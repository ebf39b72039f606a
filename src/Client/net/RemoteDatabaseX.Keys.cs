using System.Security.Cryptography;
using System.Text;

namespace Quorvel.Client;

/// <summary>The client's keys, and the ciphers that use them.</summary>
public partial class RemoteDatabaseX
{
    /// <summary>The session key. The chat link and the real-time link use it, too. It changes only when the game connects to a different server.</summary>
    public volatile string tempkey = "";
    public volatile byte[] tempkeyArray;

    /// <summary>The server's public key, in XML form.</summary>
    public volatile string publicKey = "";

    /// <summary>
    /// A checksum of the public key with which the session key was last enciphered. It identifies the
    /// server that knows the session key. Empty if no server knows it yet.
    /// </summary>
    public volatile string serverKey = "";

    /// <summary>
    /// The time in the last code from <see cref="newSessionCode"/>. Each code gets a later time than the one before, even if the clock was set back.
    /// </summary>
    private long codeTime;

    /// <summary>
    /// The account's permanent key, empty until it is known. It is set last, so when it isn't empty, the other keys are ready, too.
    /// </summary>
    public volatile string aeskey = "";

    /// <summary>The permanent key's 16 bytes, which encipher the account's files.</summary>
    public volatile byte[] aeskeyArray;

    /// <summary>The key that masks the numbers of the player's database in memory.</summary>
    public long memkey;

    public virtual string generateSessionAESKey()
    {
        var key = NewKey();
        tempkeyArray = Encoding.Latin1.GetBytes(key);
        return tempkey = key;
    }

    public virtual string generatePermAESKey()
    {
        var key = NewKey();
        aeskeyArray = Encoding.Latin1.GetBytes(key);
        return aeskey = key;
    }

    public virtual void generateMemKey() => setMemKey(RandomNumberGenerator.GetInt32(1, int.MaxValue));

    /// <summary>Stores the account's keys, which the server has sent. <see cref="aeskey"/> must be set last.</summary>
    public virtual void setKeys(string permKey, long memKey)
    {
        aeskeyArray = Encoding.Latin1.GetBytes(permKey);
        setMemKey(memKey);
        aeskey = permKey;
    }

    /// <summary>The session key, enciphered so that only the server can read it, as Base64.</summary>
    public virtual string encryptAESKeyByRSA()
    {
        xDebug.LogR("publicKey:" + publicKey);
        using var rsa = RSA.Create();
        rsa.FromXmlString(publicKey);
        var known = rsa.ExportParameters(includePrivateParameters: false);
        var server = Convert.ToHexStringLower(SHA256.HashData([.. known.Modulus, .. known.Exponent]));
        // A different server gets a new session key, so that no server can read what is sent to another.
        if (serverKey != "" && serverKey != server) generateSessionAESKey();
        serverKey = server;
        return Convert.ToBase64String(rsa.Encrypt(tempkeyArray, RSAEncryptionPadding.Pkcs1));
    }

    /// <summary>Makes a code with which the chat link proves that it belongs to this session. Null before there is a session key.</summary>
    internal (long Time, string Code)? newSessionCode(long now)
    {
        if (tempkeyArray is not { } key) return null;
        codeTime = Math.Max(codeTime + 1, now);
        return (codeTime, SessionCode.Of(codeTime, key));
    }

    /// <summary>The text enciphered under the permanent key, as Base64; null after a failure, which is logged.</summary>
    public virtual string encryptByAESx3(string str)
    {
        try
        {
            return Convert.ToBase64String(Cipher.Encrypt(Encoding.UTF8.GetBytes(str), aeskeyArray));
        }
        catch (Exception exception)
        {
            i.ExceptionHandler(exception);
            return null;
        }
    }

    /// <summary>Enciphers a text as a line of a file. The line is in a borrowed array, which the caller must give back.</summary>
    public virtual ArraySegment<byte> encryptLine(ReadOnlySpan<char> text) => Cipher.EncryptLine(text, aeskeyArray);

    /// <summary>Deciphers the result of <see cref="encryptByAESx3"/>. Null after a failure, which is logged.</summary>
    public virtual string decryptByAESx3(string str)
    {
        try
        {
            return Encoding.UTF8.GetString(Cipher.Decrypt(Convert.FromBase64String(str), aeskeyArray));
        }
        catch (Exception exception)
        {
            i.ExceptionHandler(exception);
            return null;
        }
    }

    private static string NewKey() => RandomNumberGenerator.GetString("ABCDEFGHIJKLMNOPQRSTUVWXY", 16);

    private void setMemKey(long key) => XSONObject.memkey = memkey = key;
}
