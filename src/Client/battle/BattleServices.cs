/*
 * Sends the requests around matches, battles and shields, and takes in their replies. Each request
 * of RemoteDatabaseX has two namesakes in SocketCallbackHandler: one ending in EncodeRequest
 * builds the message for the service, one ending in Succeeded receives the reply. Replies that
 * matter to the game are mostly queued under the name of a DataEngine callback; the rest are
 * logged or ignored.
 */
namespace Quorvel.Client;

/// <summary>Requests for opponents, battles and shields.</summary>
public partial class RemoteDatabaseX
{
    public virtual void getRandomMatch(BSONObject par) => Once(par);
    public virtual void getTargetMatch(BSONObject par) => Once(par);
    public virtual void unlockPlayers(BSONObject par) => Once(par);
    public virtual void normalBattle(BSONObject par) => Once(par);
    public virtual void updateBattleResult(BSONObject par) => Once(par);
    public virtual void uploadSingularSample(BSONObject par) => Once(par);
    public virtual void protectStart(BSONObject par) => Once(par);
    public virtual void protectOver(BSONObject par = null) => Once(par);
}

public partial class SocketCallbackHandler
{
    private int GloryMedals => i.d.db["battles"]["gloryMedals"].GetNumber();

    public virtual BSONObject getRandomMatchEncodeRequest(BSONObject par) => Request("ServiceRandomMatch", par,
        Uuid, Password, "winRate", ("gloryMedals", GloryMedals), ("playerUnlockList", par["playerUnlockList"]));
    public virtual void getRandomMatchSucceeded(BSONObject reply)
    {
        xDebug.Log("getRandomMatchSucceeded ");
        Queue(reply, nameof(i.randomMatchCallback));
    }

    public virtual BSONObject getTargetMatchEncodeRequest(BSONObject par) => Request("ServiceTargetMatch", par,
        Uuid, Ubid, Password, "targetUUID", "urid", "isRevenge", ("isBroRevenge", par["isBroRevenge"]));
    public virtual void getTargetMatchSucceeded(BSONObject reply)
    {
        xDebug.Log("getTargetMatchSucceeded ");
        Queue(reply, nameof(i.getTargetMatchCallback));
    }

    /// <summary>
    /// The parameter is the bare list of IDs from unlockPassedPlayers, so it goes whole under one
    /// name.
    /// </summary>
    public virtual BSONObject unlockPlayersEncodeRequest(BSONObject par) =>
        Request("ServiceUnlockPlayers", par, Uuid, Password, ("playerUnlockList", par));
    public virtual void unlockPlayersSucceeded(BSONObject reply)
    {
        xDebug.Log("unlockPlayersSucceeded ");
        // unlockPassedPlayers sends nothing while an earlier request is queued. Calling it again
        // here sends the IDs gathered in the meantime, which would otherwise wait for the next
        // search for unused opponents.
        i.Stage?.Post(i.unlockPassedPlayers);
    }

    /// <summary>
    /// Names no fields of the order, because they differ by kind of battle: a campaign battle adds
    /// defenderRaw, for example.
    /// </summary>
    public virtual BSONObject normalBattleEncodeRequest(BSONObject par) => Extend(par, "ServiceBattle", Uuid, Ubid, Password);
    public virtual void normalBattleSucceeded(BSONObject reply)
    {
        xDebug.Log("normalBattleSucceeded ");
        // A reply here can still be a refusal. normalBattleCallback tells the two apart and then
        // gives back the price.
        Queue(reply, nameof(i.normalBattleCallback));
    }

    public virtual BSONObject updateBattleResultEncodeRequest(BSONObject par) =>
        Request("ServiceUploadMatchBattleFinale", par, Uuid, Password, ("battleFinale", par));
    /// <summary>
    /// Nothing is taken from the reply, because the device fought this battle itself and made the
    /// report that it sent.
    /// </summary>
    public virtual void updateBattleResultSucceeded(BSONObject reply) { }

    public virtual BSONObject uploadSingularSampleEncodeRequest(BSONObject par) =>
        Request("ServiceUploadSingularSample", par, ("gloryMedals", GloryMedals), ("sample", par));
    public virtual void uploadSingularSampleSucceeded(BSONObject reply) => xDebug.Log($"uploadSingularSampleSucceeded 返回 {reply.ToLogString()}");

    public virtual BSONObject protectStartEncodeRequest(BSONObject par) =>
        Request("ServiceProtect", par, ("mode", "start"), "addHours", Uuid, Password);
    public virtual void protectStartSucceeded(BSONObject reply) => Queue(reply, nameof(i.protectStartCallback));

    /// <summary>
    /// Shares its service with protectStart, and only the mode differs. The parameter may be null,
    /// so no field of it is named.
    /// </summary>
    public virtual BSONObject protectOverEncodeRequest(BSONObject par) => Request("ServiceProtect", par, ("mode", "over"), Uuid, Password);
    public virtual void protectOverSucceeded(BSONObject reply) { }
}
