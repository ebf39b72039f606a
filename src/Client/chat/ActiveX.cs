using System.Buffers.Binary;

namespace Quorvel.Client;

/// <summary>The link to the chat server.</summary>
public partial class ActiveX : LastingLink<BSONObject>
{
    /// <summary>The compressed message that is being handled.</summary>
    public byte[] zipBytes;

    private string enteredUBID, enteredNation;

    /// <summary>Whether this connection has already sent the code that proves the player's identity.</summary>
    private bool hasShown;

    public ActiveX() : base("ActiveX") => heartbeatTimer = 3;

    protected override (string Host, int Port) Server => (i.r.msgServerAddr, i.r.msgServerPort);

    protected override void seekServer() => i.r.seekMsgServer();

    public override void init()
    {
        base.init();
        (broMsgReceived, nationMsgReceived, worldMsgReceived) = (BSONObject.arr, BSONObject.arr, BSONObject.arr);
    }

    public override void update()
    {
        // A player who has just joined a brotherhood enters its channel at once.
        if (isConnected && (enteredUBID != i.getUBID() || enteredNation != i.getPlayerNation())) addInitMsg();
        base.update();
    }

    public override void connect()
    {
        hasShown = false;
        base.connect();
    }

    /// <summary>Queues a copy of the message, with the player's name and id added. Can be called from any thread.</summary>
    public virtual void addMsg(BSONObject msg) => msgSendQueue.Enqueue(cloneRequest(msg));

    /// <summary>Enters the player's channels.</summary>
    public override void addInitMsg()
    {
        enter("Brotherhood", enteredUBID = i.getUBID());
        enter("Nation", enteredNation = i.getPlayerNation());
        enter("World", "World");

        void enter(string channel, string gid)
        {
            if (string.IsNullOrEmpty(gid)) return;
            addMsg(command("RegGID", channel, gid, "test"));
            addMsg(command("Sub", channel, gid, ""));
        }
    }

    public virtual byte[] compress(byte[] bytes) => Gzip.Pack(bytes);

    public virtual byte[] decompress(byte[] bytes) => Gzip.Unpack(bytes, Frame.LargestSize);

    public virtual byte[] addLength(byte[] bytes)
    {
        var frame = new byte[Frame.LengthSize + bytes.Length];
        BinaryPrimitives.WriteInt32BigEndian(frame, bytes.Length);
        bytes.CopyTo(frame, Frame.LengthSize);
        return frame;
    }

    /// <summary>Forgets which chat lines this connection has sent, so that the next connection sends them again if necessary.</summary>
    public override void commandFailed()
    {
        base.commandFailed();
        sentLines.Clear();
    }

    protected override byte[] Pack(BSONObject message)
    {
        if (!hasShown && i.r.newSessionCode(i.d.serverTime) is var (time, code)) message.Set(("SessionTime", time), ("SessionCode", code));
        hasShown = true;
        xDebug.Log($"~~~~~~~~~ ActiveX Send Msg  {message.ToLogString()}");
        return addLength(compress(Frame.Text(message)));
    }

    protected override void Take(byte[] body)
    {
        zipBytes = body;
        handleZipBytes();
    }

    protected override float Beat()
    {
        addMsg(Row.Of(("Type", "Heartbeat")));
        return i.activeXHeartbeatInterval;
    }

    private static BSONObject command(string cmd, string channel, string gid, string content) =>
        Row.Of(("Type", "Cmd"), ("Cmd", cmd), ("GID", gid), ("Channel", channel), ("Content", content));
}
