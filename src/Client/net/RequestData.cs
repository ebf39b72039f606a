using System.Text;

namespace Quorvel.Client;

/// <summary>One outgoing frame. <see cref="finalData"/> stays empty when the frame can't be built.</summary>
public class RequestData
{
    private readonly uint number;

    public byte[] finalData = [];
    public byte[] delimiter;
    public string stage;
    public BSONObject naked;
    public BSONObject secret;

    /// <summary>The link whose session key enciphers the secret part.</summary>
    public RemoteDatabaseX r;

    public RequestData(RemoteDatabaseX remote, BSONObject n) : this(remote, n, null)
    {
    }

    /// <param name="number">The command's number, by which the server recognizes a repeated command and doesn't carry it out again.</param>
    public RequestData(RemoteDatabaseX remote, BSONObject n, BSONObject s, uint number = 0)
    {
        (r, naked, secret, this.number) = (remote, n, s, number);
        initDelimiter();
        encode();
    }

    public void initDelimiter() => delimiter = Frame.Delimiter.ToArray();

    public void encode()
    {
        try
        {
            stage = naked["c"].str;
            finalData = stage switch
            {
                "pelmo" or "bluemoon" or "sandbird" => Frame.Join(naked),
                "bluebird" or "valor" => Frame.Join(naked, Frame.Seal(secret, r.tempkeyArray, number)),
                _ => [],
            };
        }
        catch (Exception exception)
        {
            r.i.ExceptionHandler(exception);
        }
    }

    public byte[] getLengthArray(int length) => [(byte)(length >> 24), (byte)(length >> 16), (byte)(length >> 8), (byte)length];

    public byte[] compress(byte[] bytes) => Gzip.Pack(bytes);

    public byte[] encryptByAESx(byte[] toEncryptArray) => Cipher.Encrypt(toEncryptArray, r.tempkeyArray);

    public string encryptByAES(string str) => Convert.ToBase64String(encryptByAESx(Encoding.UTF8.GetBytes(str)));
}
