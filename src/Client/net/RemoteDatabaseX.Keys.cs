using System.Security.Cryptography;
using System.Text;

namespace Quorvel.Client;

public partial class RemoteDatabaseX
{
    /// <summary>The account's permanent key, empty until it is known. Set last: whoever sees it finds the other keys ready.</summary>
    public volatile string aeskey = "";

    /// <summary>The permanent key's 16 bytes, which encipher the account's files.</summary>
    public byte[] aeskeyArray;

    /// <summary>The text enciphered under the permanent key, as Base64; null after a failure, which is logged.</summary>
    public virtual string encryptByAESx3(string str)
    {
        try
        {
            using var aes = Aes.Create();
            aes.Key = aeskeyArray;
            return Convert.ToBase64String(aes.EncryptEcb(Encoding.UTF8.GetBytes(str), PaddingMode.PKCS7));
        }
        catch (Exception exception)
        {
            i.ExceptionHandler(exception);
            return null;
        }
    }

    /// <summary>The text that <see cref="encryptByAESx3"/> enciphered; null after a failure, which is logged.</summary>
    public virtual string decryptByAESx3(string str)
    {
        try
        {
            using var aes = Aes.Create();
            aes.Key = aeskeyArray;
            return Encoding.UTF8.GetString(aes.DecryptEcb(Convert.FromBase64String(str), PaddingMode.PKCS7));
        }
        catch (Exception exception)
        {
            i.ExceptionHandler(exception);
            return null;
        }
    }
}
