/*
 * Lets the president buy higher levels of the bonuses in "memberBuff", each found by its index.
 * The getters give the price and conditions of the next level, and the Check methods compare them
 * with what the brotherhood has. broUpgradeBuff repeats all these checks itself, then pays, raises
 * the level in the local record and informs the server.
 */
namespace Quorvel.Client;

/// <summary>The bonuses that the brotherhood gives all its members. The president raises them with the brotherhood's funds.</summary>
public partial class DataEngine
{
    public virtual XSONObject getAllBroMemberBuffs() => brotherhood.At("memberBuff");
    public virtual bool isBroBuffMaxLv(string index) => broBuff(index).Int("curLv") == broBuff(index).Int("maxLv");

    /// <summary>
    /// The price is for the level to be reached: from level 3 to 4 it is 4 * 4 * 4 * 12,500 =
    /// 800,000, plus 80,000 time sand. An int can hold it up to level 55.
    /// </summary>
    public virtual int getBroBuffUpgradeResNr(string index) => BroBuffPrice(broBuff(index).Int("curLv") + 1);

    /// <summary>What a level costs in money or in material. In addition, it costs a tenth of that in time sand.</summary>
    public static int BroBuffPrice(int level) => level * level * level * 12_500;

    public virtual bool getBroBuffUpgradeResCheck(string index) =>
        (broBuff(index).Int("resType") == 0 ? getBrotherhoodMoney() : getBrotherhoodMaterial()) >= getBroBuffUpgradeResNr(index);

    public virtual int getBroBuffUpgradeTimeSandNr(string index) => BroBuffPrice(broBuff(index).Int("curLv") + 1) / 10;
    public virtual bool getBroBuffUpgradeTimeSandCheck(string index) => getBrotherhoodTimeSand() >= getBroBuffUpgradeTimeSandNr(index);
    public virtual int getBroBuffUpgradeBroLv(string index) => broBuff(index).Int("unlockLv");
    public virtual bool getBroBuffUpgradeBroLvCheck(string index) => getBrotherhoodLv() >= getBroBuffUpgradeBroLv(index);

    public virtual bool broUpgradeBuff(string index)
    {
        // Read before curLv rises; afterwards the same getters would give the price of the level
        // after that.
        var (price, timeSand, kind) = (getBroBuffUpgradeResNr(index), getBroBuffUpgradeTimeSandNr(index), broBuff(index).Int("resType"));
        if (isBroBuffMaxLv(index) || !isPresident()) return false;
        if (!getBroBuffUpgradeResCheck(index) || !getBroBuffUpgradeTimeSandCheck(index) || !getBroBuffUpgradeBroLvCheck(index)) return false;
        // For any other kind, only time sand is taken, and the request has no resType. Otherwise
        // it holds the fund's name, not its number.
        var fund = kind switch { 0 => "money", 1 => "material", _ => null };
        if (fund is not null) brotherhood[fund].IncNumber(-price);
        brotherhood["timeSand"].IncNumber(-timeSand);
        broBuff(index)["curLv"].IncNumber(1);

        var request = fund is null ? BSONObject.obj : Row.Of(("resType", fund));
        r.brotherhoodUpgradeBuff(request.With(("resNeeded", price), ("timeSandNeeded", timeSand), ("buffIndex", index)));
        // True means that the upgrade was made here and sent, not that the server has accepted it.
        return true;
    }

    /// <summary>
    /// Gives the entry in the record itself, not a copy: broUpgradeBuff raises curLv through it.
    /// </summary>
    private XSONObject broBuff(string index) => brotherhood.At("memberBuff", index);
}
