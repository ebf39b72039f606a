using System.Net.Sockets;

namespace Quorvel.Client;

/// <summary>
/// How a command is sent and answered. Commands are sent, and their replies are read, on other
/// threads, so that the main thread never waits for a name lookup, a socket or a reply.
/// </summary>
public partial class RemoteDatabaseX
{
    private volatile Exchange exchange;

    /// <summary>The number of the last command for which the session's key was sent again.</summary>
    private uint introducedFor;

    /// <summary>
    /// The host to which the command in flight was sent. If the player has entered a name, this is the name and not the address behind it. The name is looked up
    /// again for each connection, so the game finds the server even after its address has changed.
    /// </summary>
    internal string reachedAddr => exchange?.place.Host;

    /// <summary>Whether a command is in flight.</summary>
    public bool isBusy => exchange != null;

    /// <summary>Starts the first command of the queue, unless one is in flight.</summary>
    public virtual void commandConnect()
    {
        if (isBusy) return;
        if (First() is not { } next) return;
        timer = 0;
        currentCommand = next.command;
        exchange = next;
        Begin(next);
    }

    /// <summary>
    /// A method of its own, because the closure would otherwise be allocated in every step, even when there is nothing to send.
    /// </summary>
    private void Begin(Exchange talk) => System.Threading.Tasks.Task.Run(() => Converse(talk));

    private async System.Threading.Tasks.Task Converse(Exchange talk)
    {
        try
        {
            var overIPV6 = isIPV6OnlyByHost(i.gatewayAddr);
            if (talk.IsSettled) return;
            ipv6Only = overIPV6;
            var (address, port) = Target(talk);
            if (address == null) return;
            talk.place = (address, port);
            talk.client = await Reach(address, port, overIPV6, talk.Closed);
            if (IsOverIPV6(talk.client) != overIPV6) ipv6Only = i.ipv6Force = !overIPV6;
            await commandConnectCallback(talk);
            await commandWriteCallBack(talk);
            if (talk.Settle()) commandSucceeded(talk);
        }
        catch (UnsendableException exception)
        {
            if (talk.Settle()) Drop(talk, exception);
        }
        catch (Exception exception)
        {
            if (talk.Settle()) Fail(talk, exception);
        }
        finally
        {
            talk.Close();
        }
    }

    /// <summary>Returns the game server's address. Before it is known, only <see cref="pelmo"/> can be sent, and that goes to the gateway.</summary>
    private (string Address, int Port) Target(Exchange talk)
    {
        if (xioServerAddr != "")
        {
            xDebug.LogRError(talk.command + " --------  xio api called  " + xioServerAddr + " : " + xioServerPort);
            return (xioServerAddr, xioServerPort);
        }

        if (talk.command == nameof(pelmo))
        {
            xDebug.LogRError(" 尝试连接 gateway 服务器 " + i.gatewayAddr + " @ " + i.gatewayPort);
            return (i.gatewayAddr, i.gatewayPort);
        }

        xDebug.LogRError(" 无法找到 服务器地址 ");
        globalStatus = false;
        if (talk.Settle()) commandInterrupted(talk);
        return default;
    }

    /// <summary>Called when the connection is open. Sends the request, unless the attempt has been given up meanwhile.</summary>
    public virtual async System.Threading.Tasks.Task commandConnectCallback(Exchange talk)
    {
        xDebug.LogR("@@@" + talk.command + " 连接完成! @ RemoteDatabaseX");
        var request = Request(talk);
        if (request.finalData.Length == 0) throw new UnsendableException(talk.command);
        talk.stage = request.stage;
        talk.stream = talk.client.GetStream();
        if (!talk.IsSettled) await talk.stream.WriteAsync(request.finalData);
    }

    /// <summary>Called when the request has been sent. Reads the reply.</summary>
    public virtual async System.Threading.Tasks.Task commandWriteCallBack(Exchange talk)
    {
        while (!commandReadCallback(talk, await talk.stream.ReadAsync(talk.readBuff)))
        {
        }
    }

    /// <summary>
    /// Takes the bytes of one read, and returns true when the reply is complete. As long as
    /// more bytes keep coming, a slow connection doesn't time out.
    /// </summary>
    public virtual bool commandReadCallback(Exchange talk, int count)
    {
        if (count <= 0) throw new EndOfStreamException("The server hung up on " + talk.command);
        if (!talk.IsSettled) timer = 0;
        return talk.Take(count);
    }

    /// <summary>
    /// Passes the complete reply to its handler. Before that, the command is removed from the queue, so that the handler can queue the same
    /// command again. If the reply is damaged or the handler fails, the command is sent again before all others.
    /// </summary>
    public virtual void commandSucceeded(Exchange talk)
    {
        try
        {
            var bytes = talk.Reply();
            Interlocked.Add(ref totalBytes, bytes.Length);
            xDebug.LogRError("<color=#ff63ffff>" + talk.command + " 数据包除去头部大小---" + bytes.Length / 1024 + "KB</color>");
            var response = new ResponseData(this, bytes);
            if (response.Damaged || response.stage != talk.stage && response.stage != "error")
                throw new InvalidDataException("Not a valid reply to " + talk.command);
            (lastServed, unanswered) = (talk.place, 0);
            answered++;
            if (response.stage == "error" && talk.stage == "bluebird" && introducedFor != talk.number)
            {
                IntroduceAgain(talk);
                return;
            }

            Dequeue();
            // If the server refuses the session key that IntroduceAgain sent, the command that needed the key counts as refused, too. It is
            // the next one in the queue. The server must have a new key of its own, which the game learns only when it starts again.
            if (response.stage == "error" && talk.command == nameof(buildtrust) && sessionStarted)
            {
                i.Stage.Post(i.leaveRefusedCity);
                talk = First();
                Dequeue();
            }

            try
            {
                HandOver(talk, response);
            }
            catch
            {
                PutBack(talk);
                throw;
            }

            End(talk);
        }
        catch (Exception exception)
        {
            Fail(talk, exception);
        }
    }

    /// <summary>
    /// Called when the server can't read a command, usually because it has forgotten the session. Sends the session's key again, and then
    /// the same command. If the server refuses the key or still can't read the command, the command counts as refused.
    /// </summary>
    private void IntroduceAgain(Exchange talk)
    {
        introducedFor = talk.number;
        PutBack(new Exchange(nameof(buildtrust), BSONObject.obj, talk.number - 1));
        End(talk);
    }

    /// <summary>Ends an attempt that doesn't count as a failure; the command starts again at the next step.</summary>
    public virtual void commandInterrupted(Exchange talk)
    {
        xDebug.LogRError("cmd " + talk.command + " commandInterrupted  返回");
        End(talk);
    }

    private void End(Exchange talk)
    {
        talk.Close();
        timer = 0;
        exchange = null;
    }

    /// <summary>
    /// Drops a command that can never be sent. Otherwise it would hold up all others for good.
    /// Whoever is waiting for its reply gets a refusal.
    /// </summary>
    private void Drop(Exchange talk, UnsendableException unsendable)
    {
        try
        {
            i.ExceptionHandler(unsendable);
            Dequeue();
            HandOver(talk, Refusal());
        }
        catch (Exception exception)
        {
            i.ExceptionHandler(exception);
        }
        finally
        {
            End(talk);
        }
    }
}
