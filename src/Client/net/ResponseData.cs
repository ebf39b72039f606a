namespace Quorvel.Client;

/// <summary>One received frame. Its constructor immediately updates the link with the addresses and the session that the frame names.</summary>
public partial class ResponseData
{
    /// <summary>The bytes after the length field.</summary>
    public byte[] rawBytes;

    /// <summary>The secret part as received: encrypted, or the plain content of a file.</summary>
    public byte[] aesSecretBytes;

    /// <summary>What kind of reply this is, from the frame's field "c".</summary>
    public string stage;
    public BSONObject naked;

    /// <summary>The secret part as a tree. Null if it is a file, if this kind of reply has no secret part, and after a failure.</summary>
    public BSONObject secret;

    public RemoteDatabaseX r;

    public ResponseData(RemoteDatabaseX remote, byte[] bytes)
    {
        (r, rawBytes) = (remote, bytes);
        decode();
    }

    /// <summary>Whether the frame couldn't be read, so that the request must be sent again.</summary>
    public bool Damaged { get; private set; }

    public void decode()
    {
        try
        {
            (naked, aesSecretBytes) = Frame.Split(rawBytes);
            r.updateGlobalSettings(naked);
            xDebug.Log($"-----------------收到服务器回复 naked部分 {naked.ToLogString()}");
            stage = Field("c").str;
            if (stage == "pelmo") TakeGateway();
            else if (stage == "bluemoon") TakeSession();
            else if (stage is "sandbird" or "bluebird") TakeAddresses();
            if (stage is "sandbird" or "bluebird" or "valor" && !naked.HasField("b")) OpenSecret();
        }
        catch (Exception exception)
        {
            Damaged = true;
            xDebug.LogError("FATAL !!!!!!! response 解码错误 ");
            r.i.ExceptionHandler(exception);
        }
    }

    public byte[] decompress(byte[] data) => Gzip.Unpack(data, Frame.LargestSize);

    public byte[] decrpytByAESx(byte[] toDecryptArray) => Cipher.Decrypt(toDecryptArray, r.tempkeyArray);

    private void OpenSecret()
    {
        secret = Frame.Open(aesSecretBytes, r.tempkeyArray);
        if (!xDebug.allowLog) return;
        if (stage == "valor") xDebug.LogError($"-----------------收到RTS 服务器回复 secret部分 {secret.ToLogString()}");
        else if (r.i.allowDebug) xDebug.Log($"-----------------收到服务器回复 secret部分 {secret.ToLogString()}");
    }

    private BSONObject Field(string name) =>
        naked.GetField(name) ?? throw new InvalidDataException("The reply lacks \"" + name + "\"");
}
