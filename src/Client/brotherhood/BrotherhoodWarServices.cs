/*
 * Asks the server for opponents, reports how battles ended and checks on the war. The requests
 * take some values from the caller's argument and others straight from DataEngine, such as medals,
 * rank and member count. Only the two searches for opponents queue their replies for a callback;
 * the other replies end here.
 */
namespace Quorvel.Client;

/// <summary>Requests about the opponents and the battles of brotherhoods.</summary>
public partial class RemoteDatabaseX
{
    public virtual void getRandomBrotherhoodMatch(BSONObject par = null) => Once(par);
    public virtual void getRandomBrotherhoodMemberMatch(BSONObject par = null) => Once(par);
    public virtual void updateBrotherhoodBattleResult(BSONObject par) => Once(par);
    public virtual void updateBrotherhoodBattleHandle(BSONObject par) => Once(par);
    public virtual void brotherhoodWarStatusCheck(BSONObject par = null) => Once(par);
}

public partial class SocketCallbackHandler
{
    /// <summary>
    /// The medals come from the brotherhood's record, not from par. The request's field and the
    /// record's key are spelt differently, so they can't share one constant.
    /// </summary>
    public virtual BSONObject getRandomBrotherhoodMatchEncodeRequest(BSONObject par) => Request("ServiceBrotherhoodRandomMatch", par,
        Uuid, Password, Ubid, ("gloaryMedals", (int)i.d.db["brotherhood"]["gloryMedals"].GetNumber()));
    public virtual void getRandomBrotherhoodMatchSucceeded(BSONObject reply) => Queue(reply, nameof(i.brotherhoodRandomMatchingCallback));

    /// <summary>
    /// Rank and count are read under the same lock, so both describe the same list of members. The
    /// rank starts at 1: the third member by honor sends 3, and a player who isn't in the list
    /// sends -1.
    /// </summary>
    public virtual BSONObject getRandomBrotherhoodMemberMatchEncodeRequest(BSONObject par)
    {
        // A member's rank depends on all members, so no other thread may change them in the meantime.
        lock (Database.gate)
            return Request("ServiceBrotherhoodRandomMemberMatch", par, Uuid, Password, Ubid,
                ("oppUBID", i.getOppBroUBID()), ("memberRank", i.getBroMemberHonorRank(i.d.uuid)), ("memberCount", i.getBroMemberCount()));
    }

    /// <summary>
    /// The callback clears broRematching and u.waiting even if the search failed. Without it,
    /// getBroMemberMatch would take the search as still under way and never ask for a new list.
    /// </summary>
    public virtual void getRandomBrotherhoodMemberMatchSucceeded(BSONObject reply) => Queue(reply, nameof(i.brotherhoodRandomMemberMatchCallback));

    public virtual BSONObject updateBrotherhoodBattleResultEncodeRequest(BSONObject par) =>
        Request("ServiceUploadBrotherhoodBattleFinale", par, Uuid, Password, Ubid, ("battleFinale", par));
    public virtual void updateBrotherhoodBattleResultSucceeded(BSONObject reply) { }

    /// <summary>
    /// The names cross over: this command calls the service named BattleResult, while
    /// updateBrotherhoodBattleResult calls the one named BattleFinale.
    /// </summary>
    public virtual BSONObject updateBrotherhoodBattleHandleEncodeRequest(BSONObject par) =>
        Request("ServiceBrotherhoodBattleResult", par, ("mode", "brotherhood"), Uuid, Password, Ubid, "lostMoney", "lostMaterial");
    public virtual void updateBrotherhoodBattleHandleSucceeded(BSONObject reply) { }

    public virtual BSONObject brotherhoodWarStatusCheckEncodeRequest(BSONObject par) =>
        Request("ServiceBrotherhoodWarStatusCheck", par, Uuid, Password, Ubid);
    public virtual void brotherhoodWarStatusCheckSucceeded(BSONObject reply) { }
}
