/*
 * Carries brotherhood commands to the server and their replies back. A command starts in
 * RemoteDatabaseX; in SocketCallbackHandler, the method ending in EncodeRequest builds its
 * request, and the one ending in Succeeded takes the reply, often by queueing a callback of the
 * data engine by name. Commands in sharedDeeds have changed the device's records before the server
 * agrees, so UndoDeed handles their refusals. A command's methods share its name as a prefix, and
 * sharedDeeds compares that name as text, so rename them together.
 */
namespace Quorvel.Client;

/// <summary>Founding, finding and leading a brotherhood.</summary>
public partial class RemoteDatabaseX
{
    /// <summary>Commands for changes that this device has already made in its own copy of the brotherhood's or the council's record.</summary>
    private static readonly HashSet<string> sharedDeeds =
    [
        nameof(brotherhoodTrain), nameof(brotherhoodBarrackUpgrade), nameof(brotherhoodActivateScroll), nameof(brotherhoodSellItem), nameof(brotherhoodUpgradeBuff),
        nameof(brotherhoodAnnounce), nameof(promoteOfficer), nameof(demoteOfficer), nameof(kickMember), nameof(acceptMember), nameof(declineMember),
        nameof(getRandomBrotherhoodMatch), nameof(donateCivToCouncil), nameof(councilActivatePolicy),
    ];

    /// <summary>Whether the server still has to answer one of the commands in <see cref="sharedDeeds"/>.</summary>
    internal bool isBrotherhoodWaiting
    {
        get
        {
            // The lock keeps the list from changing during the search, provided that other code
            // also takes queueGate before it touches cmds. An empty list gives false.
            lock (queueGate) return cmds.Exists(sharedDeeds.Contains);
        }
    }

    /// <summary>
    /// Called with each reply. Tells the player why the server has refused a command that had already changed this device's records, and
    /// fetches the server's records with a heartbeat.
    /// </summary>
    private void UndoDeed(string command, BSONObject reply)
    {
        // Commands outside the set stop here even when refused: after a refused quitBrotherhood,
        // for example, showTooLate isn't called.
        if (DataEngine.succeeded(reply) || !sharedDeeds.Contains(command)) return;
        i.showTooLate(reply);
    }

    public virtual void brotherhoodCreate(BSONObject par) => Once(par);
    public virtual void brotherhoodGetList(BSONObject par) => Once(par);
    public virtual void brotherhoodSearch(BSONObject par) => Once(par);
    public virtual void applyBrotherhood(BSONObject par) => Once(par);
    public virtual void acceptMember(BSONObject par) => Each(par);
    public virtual void declineMember(BSONObject par) => Each(par);
    public virtual void promoteOfficer(BSONObject par) => Once(par);
    public virtual void demoteOfficer(BSONObject par) => Once(par);
    public virtual void kickMember(BSONObject par) => Once(par);
    public virtual void quitBrotherhood(BSONObject par) => Once(par);
    public virtual void brotherhoodWantedRequest(BSONObject par) => Each(par);
    public virtual void brotherhoodBorrowUnits(BSONObject par) => Each(par);
    public virtual void brotherhoodAnnounce(BSONObject par) => Once(par);
}

public partial class SocketCallbackHandler
{
    public virtual BSONObject brotherhoodCreateEncodeRequest(BSONObject par) => Extend(par, "ServiceBrotherhoodRegister", Username, Uuid, Password);
    public virtual void brotherhoodCreateSucceeded(BSONObject reply)
    {
        xDebug.Log("~~~~~~~ brotherhoodCreateSucceeded 0");
        // Only a reply with a syncKey queues the callback. Any other is just stored in
        // broCreaetResult, so code that waits for the outcome has to look there, too.
        if (reply.HasField("syncKey")) Queue(reply, nameof(i.brotherhoodCreateCallback));
        else i.r.broCreaetResult = reply;
    }

    public virtual BSONObject brotherhoodGetListEncodeRequest(BSONObject par) => Extend(par, "ServiceBrotherhoodGetList", Username, Uuid, Password);
    public virtual void brotherhoodGetListSucceeded(BSONObject reply) => Queue(reply, nameof(i.brotherhoodGetListCallback));

    public virtual BSONObject brotherhoodSearchEncodeRequest(BSONObject par) => Extend(par, "ServiceBrotherhoodSearch", Username, Uuid, Password);
    public virtual void brotherhoodSearchSucceeded(BSONObject reply) => Queue(reply, nameof(i.brotherhoodSearchCallback));

    /// <summary>
    /// The brotherhood to join is given by the field name "ubid", as applicantID is below, and not
    /// by Ubid, which the requests for leading a brotherhood use.
    /// </summary>
    public virtual BSONObject applyBrotherhoodEncodeRequest(BSONObject par) => Request("ServiceBrotherhoodApply", par, Uuid, Password, "ubid");
    public virtual void applyBrotherhoodSucceeded(BSONObject reply) => Queue(reply, nameof(i.applyBrotherhoodCallback));

    public virtual BSONObject acceptMemberEncodeRequest(BSONObject par) => Operation(par, "accept", "applicantID");
    public virtual void acceptMemberSucceeded(BSONObject reply)
    {
        // This device's record was changed when the command was sent, so plain success needs no
        // callback. One is queued only if the applicant has joined another brotherhood.
        if (reply.Flag("joinedOther")) Queue(reply, nameof(i.missApplicantCallback));
    }

    public virtual BSONObject declineMemberEncodeRequest(BSONObject par) => Operation(par, "decline", "applicantID");
    /// <summary>
    /// Nothing is left to do on success, because the device's own record was changed before the
    /// reply.
    /// </summary>
    public virtual void declineMemberSucceeded(BSONObject reply) { }

    public virtual BSONObject promoteOfficerEncodeRequest(BSONObject par) => Operation(par, "promote", "promoteID");
    public virtual void promoteOfficerSucceeded(BSONObject reply) => Queue(reply, nameof(i.promoteOfficerCallback));

    public virtual BSONObject demoteOfficerEncodeRequest(BSONObject par) => Operation(par, "demote", "demoteID");
    public virtual void demoteOfficerSucceeded(BSONObject reply) => Queue(reply, nameof(i.demoteOfficerCallback));

    public virtual BSONObject kickMemberEncodeRequest(BSONObject par) => Operation(par, "kick", "memberID");
    public virtual void kickMemberSucceeded(BSONObject reply) => Queue(reply, nameof(i.kickMemberCallback));

    public virtual BSONObject quitBrotherhoodEncodeRequest(BSONObject par) => Operation(par, "quit", "memberID");
    public virtual void quitBrotherhoodSucceeded(BSONObject reply) => Queue(reply, nameof(i.quitBrotherhoodCallback));

    /// <summary>
    /// The whole of par becomes the value of one field, wantedItem, whereas the other operations
    /// pass only a field name such as promoteID.
    /// </summary>
    public virtual BSONObject brotherhoodWantedRequestEncodeRequest(BSONObject par) => Operation(par, "wanted", ("wantedItem", par));
    public virtual void brotherhoodWantedRequestSucceeded(BSONObject reply) => Answer(reply, nameof(i.brotherhoodWantedRequestCallback));

    /// <summary>
    /// Goes to the same service as Operation, but sets no mode here.
    /// </summary>
    public virtual BSONObject brotherhoodBorrowUnitsEncodeRequest(BSONObject par) => Extend(par, "ServiceBrotherhoodOperation", Uuid, Ubid, Password);
    public virtual void brotherhoodBorrowUnitsSucceeded(BSONObject reply) => Queue(reply, nameof(i.brotherhoodBorrowUnitsCallback));

    public virtual BSONObject brotherhoodAnnounceEncodeRequest(BSONObject par) =>
        Request("ServiceBrotherhoodAnnounce", par, Uuid, Username, Password, Ubid, "announcement");
    public virtual void brotherhoodAnnounceSucceeded(BSONObject reply) => Queue(reply, nameof(i.brotherhoodAnnounceCallback));

    /// <summary>
    /// Builds the requests that differ only in mode and in one last field. Kicking and quitting
    /// both send memberID, so the mode alone tells them apart.
    /// </summary>
    private BSONObject Operation(BSONObject par, string mode, ServiceField field) =>
        Request("ServiceBrotherhoodOperation", par, ("mode", mode), Uuid, Password, Ubid, field);
}
