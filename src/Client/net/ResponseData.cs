namespace Quorvel.Client;

/// <summary>One received frame. What its naked part says about addresses and the session goes to the link at once.</summary>
public partial class ResponseData
{
    /// <summary>What followed the length field.</summary>
    public byte[] rawBytes;

    /// <summary>The secret part as received: enciphered, or the plain content of a file.</summary>
    public byte[] aesSecretBytes;

    public string stage;
    public BSONObject naked;

    /// <summary>Null for stages without a secret part, for files, and after a failure.</summary>
    public BSONObject secret;

    public RemoteDatabaseX r;

    public ResponseData(RemoteDatabaseX remote, byte[] bytes)
    {
        (r, rawBytes) = (remote, bytes);
        decode();
    }

    /// <summary>The frame couldn't be read: whoever asked must ask again.</summary>
    public bool Damaged { get; private set; }

    public void decode()
    {
    }

    public byte[] decompress(byte[] data) => Gzip.Unpack(data, Frame.LargestSize);

    public byte[] decrpytByAESx(byte[] toDecryptArray) => Cipher.Decrypt(toDecryptArray, r.tempkeyArray);
}
