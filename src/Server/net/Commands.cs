using System.Data.Common;
using Microsoft.Data.Sqlite;
using Quorvel.Client;
using Quorvel.Engine;

namespace Quorvel.Server;

/// <summary>
/// Answers the clients' commands: first the player's password is checked, then his request is carried out in one of the world's turns (see
/// <see cref="World.Do{T}"/>).
/// </summary>
internal sealed class Commands(World world)
{
    private readonly Services services = new(world);
    private readonly Replies replies = new(world);
    private readonly Doorman doorman = new(world);

    /// <summary>The reply, or null if a later request has been answered already.</summary>
    /// <exception cref="OperationCanceledException">The request's turn has come too late, and nothing was done.</exception>
    public async Task<BSONObject?> Answer(Request request)
    {
        var name = request.Text("serviceClass");
        try
        {
            var service = services.Find(name) ?? throw new Refusal("serviceUnavailable");
            request.AskerId = await Identify(request, service.Proof);
            if (service.Beforehand is { } prepare) await WorkAhead(request, prepare);
            return await Serve(request, service);
        }
        catch (Refusal refusal)
        {
            return await Refuse(request, refusal.Message);
        }
        catch (Exception failure) when (failure is not OperationCanceledException)
        {
            world.Store.Faults.Tell($"The service {name} failed", failure);
            return await Refuse(request, "serviceUnavailable");
        }
    }

    /// <summary>Checks the password in the request and returns the player's id. For services that need no account, returns null.</summary>
    private async Task<string?> Identify(Request request, Proof proof)
    {
        var id = proof switch
        {
            Proof.Id or Proof.Present => request.Body["uuid"]?.str,
            Proof.Name => await world.Next(request.From, () => world.Players.Named(request.Text("username"))?.Id),
            _ => null,
        };
        if (proof == Proof.New) request.PasswordHash = await doorman.Hash(request.From, request.Text("password"));
        else if (proof != Proof.None && !await doorman.Prove(request.From, request.Session, id, request.Body["password"]?.str)) throw new Refusal("authenticationFailed");
        return id;
    }

    /// <summary>
    /// Does the slow part of a service's work. One of the world's turns collects the data for it, then the work is done outside the turns, and only after that
    /// does the service get its own turn.
    /// </summary>
    private async Task WorkAhead(Request request, Func<Request, Action?> prepare)
    {
        var work = await world.Next(request.From, () =>
        {
            Begin(request);
            return prepare(request);
        });
        work?.Invoke();
    }

    private async Task<BSONObject?> Serve(Request request, Services.Entry service)
    {
        try
        {
            return await world.Next(request.From, () => InTurn(request, service));
        }
        catch (Exception failure) when (request.TimeStands && failure is not DbException)
        {
            // The world's own work, such as attacks by computer players, has failed. The request gets another turn without this work. Otherwise a single
            // damaged record of the world would keep all players from saving anything.
            Log.Error("What the world does by itself has failed", failure);
            return await world.Next(request.From, () => InTurn(request, service));
        }
    }

    private BSONObject? InTurn(Request request, Services.Entry service) => replies.Once(request.Session, request.CommandNumber, () =>
    {
        Begin(request);
        Admit(request, service.Proof);
        var reply = Row.Of(("request", "success"));
        Orders.Answer(request, reply, service.Service, service.Again);
        // The reply is copied, since its trees belong to the world and may change a moment later.
        return BSONObject.CreateBakedObject(reply.Print());
    }, isLogIn: service.Proof == Proof.Name);

    /// <summary>
    /// Cancels a request whose client has given up waiting. The client will ask again, and answering it now would hold up the clients that are still waiting.
    /// </summary>
    private void Begin(Request request)
    {
        if (Environment.TickCount64 - request.Opened > world.Patience) throw new OperationCanceledException();
        request.Asker = world.Players.Find(request.AskerId);
    }

    /// <summary>
    /// Refuses a device whose player has since logged in on another one. If the player has no session at the moment, the device is refused, too, but the reply
    /// to its next heartbeat makes it log in again.
    /// </summary>
    private void Admit(Request request, Proof proof)
    {
        if (request.AskerId is { } id) world.Sessions.Proven(request.Session, id);
        if (proof == Proof.Present && request.Asker?.Session != request.Session.Id) throw new Refusal(request.Asker?.Session == "" ? "serviceUnavailable" : "multiLogin");
        if (request.Asker is { HasPlayed: false } player) player.HasPlayed = true;
    }

    private async Task<BSONObject?> Refuse(Request request, string reason)
    {
        var reply = Row.Of(("request", "failed"), ("failReason", reason));
        try
        {
            return await world.Next(request.From, () =>
            {
                var player = world.Players.Find(request.AskerId);
                // The records of the brotherhood and the council are sent again: the device may have changed its copies before it asked, and the turn that has
                // failed may have counted them as sent. So may an earlier turn whose reply got lost.
                player?.ForgetSeen();
                return replies.Once(request.Session, request.CommandNumber, () =>
                {
                    if (request.Sends is { } front) player?.CallOff(front);
                    return reply;
                });
            });
        }
        catch (SqliteException)
        {
            // The disk is full, so the refusal can't be stored. The player still gets it.
            return reply;
        }
    }
}
