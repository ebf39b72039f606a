/*
 * Carries the brotherhood's spending commands to the server and their replies back to the game. A
 * command method only hands on its argument; the two handler methods that share its name build the
 * request, with the player's credentials, and deal with the reply, mostly by queuing it for a
 * callback. For training, barracks and buffs, DataEngine has already changed the local record when
 * it calls the command, so these requests report a change that the player can see.
 */
namespace Quorvel.Client;

/// <summary>The commands with which members give to their brotherhood, spend what it has, and sell its items.</summary>
public partial class RemoteDatabaseX
{
    /// <summary>
    /// sendBroOrder passes a request that already holds a syncKey. The gift stays in the player's
    /// record until endBroOrder finds that key in a reply, so the same gift may be sent again under
    /// the same key.
    /// </summary>
    public virtual void donateToBrotherhood(BSONObject par) => Once(par);
    public virtual void brotherhoodTrain(BSONObject par) => Once(par);
    public virtual void brotherhoodBarrackUpgrade(BSONObject par) => Each(par);
    public virtual void brotherhoodActivateScroll(BSONObject par) => Each(par);
    public virtual void brotherhoodUpgradeInventoryV2(BSONObject par = null) => Each(par);
    public virtual void brotherhoodSellItem(BSONObject par) => Once(par);
    public virtual void brotherhoodUpgradeBuff(BSONObject par) => Each(par);
}

public partial class SocketCallbackHandler
{
    /// <summary>
    /// The service name is a separate string and needn't match the method's name, as the 2 at its
    /// end shows. Renaming the method must leave it alone.
    /// </summary>
    public virtual BSONObject donateToBrotherhoodEncodeRequest(BSONObject par) => Request("ServiceBrotherhoodDonation2", par,
        Uuid, Username, Password, Ubid, ("donationInfo", par));
    public virtual void donateToBrotherhoodSucceeded(BSONObject reply) => Queue(reply, nameof(i.donateToBrotherhoodCallback));

    public virtual BSONObject brotherhoodTrainEncodeRequest(BSONObject par) => Request("ServiceBrotherhoodTrain", par,
        Uuid, Username, Password, Ubid, ("trainCostData", par));
    public virtual void brotherhoodTrainSucceeded(BSONObject reply) => Queue(reply, nameof(i.brotherhoodTrainCallback));

    public virtual BSONObject brotherhoodBarrackUpgradeEncodeRequest(BSONObject par) => Request("ServiceBrotherhoodBarrackUpgrade", par,
        Uuid, Username, Password, Ubid, ("upgradeData", par));
    public virtual void brotherhoodBarrackUpgradeSucceeded(BSONObject reply) => Queue(reply, nameof(i.brotherhoodBarrackUpgradeCallback));

    public virtual BSONObject brotherhoodActivateScrollEncodeRequest(BSONObject par) => Request("ServiceBrotherhoodActivateScroll2", par,
        Uuid, Username, Password, Ubid, ("scrollActivateData", par));
    public virtual void brotherhoodActivateScrollSucceeded(BSONObject reply) => Queue(reply, nameof(i.brotherhoodActivateScrollCallback));

    /// <summary>
    /// Unlike in the other requests here, par gets no field name of its own, as the command may be
    /// called without an argument.
    /// </summary>
    public virtual BSONObject brotherhoodUpgradeInventoryV2EncodeRequest(BSONObject par) => Request("ServiceBrotherhoodUpgradeInventory", par,
        Uuid, Username, Password, Ubid);
    /// <summary>
    /// No callback is queued, so the reply changes nothing in the game from here.
    /// </summary>
    public virtual void brotherhoodUpgradeInventoryV2Succeeded(BSONObject reply) { }

    public virtual BSONObject brotherhoodSellItemEncodeRequest(BSONObject par) => Request("ServiceBrotherhoodSellItem", par,
        Uuid, Username, Password, Ubid, ("sellInventoryItem", par));
    public virtual void brotherhoodSellItemSucceeded(BSONObject reply) => Queue(reply, nameof(i.brotherhoodSellItemCallback));

    public virtual BSONObject brotherhoodUpgradeBuffEncodeRequest(BSONObject par) => Request("ServiceBrotherhoodUpgradeBuff", par,
        Uuid, Username, Password, Ubid, ("upgradeBuff", par));
    public virtual void brotherhoodUpgradeBuffSucceeded(BSONObject reply) => Queue(reply, nameof(i.brotherhoodUpgradeBuffCallback));
}
