namespace Quorvel.Client;

/// <summary>What speeds up the buildings and makes their work cheaper: shares to add to an amount, and factors of times and prices.</summary>
public partial class BuffManager
{
    public virtual void updateKingBuff()
    {
        kingPolicyBuff = i.getKingAdvantageFullBuff("policy");
        kingEquipmentBuff = i.getKingAdvantageFullBuff("equipment");
    }

    public virtual void updateResourceBuff()
    {
    }

    public virtual float getMoneyProductBuff() => 0;
    public virtual float getMaterialProductBuff() => 0;
    public virtual float getTimesandProductBuff() => 0;
    public virtual float getCivResProductBuff() => 0;
    public virtual float getAlchemyBroBuff() => 0;

    /// <summary>What the council's policies give to all.</summary>
    public virtual float getMoneyPolicyBuff() => 0;
    public virtual float getMaterialPolicyBuff() => 0;
    public virtual bool isMoneyPolicyBuffValid() => getMoneyPolicyBuff() > 0;
    public virtual bool isMaterialPolicyBuffValid() => getMaterialPolicyBuff() > 0;

    public virtual float getKingAlchemyTimeBuff() => 1;
    public virtual float getKingTrainMoneyBuff() => 1;
    public virtual float getKingBuildingResBuff(string type) => 1;
    public virtual float getKingBuildingTimeBuff(string type) => 1;

    /// <summary>What a reward worth that much becomes.</summary>
    public virtual int getCasinoResourceFinal(int reward) => reward;

    public virtual float getTSTrainBuff() => 1;
    public virtual bool isTSTrainBuffValid() => false;
    public virtual int getTSTrainFinal(int original) => original;
}
