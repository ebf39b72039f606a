namespace Quorvel.Client;

/// <summary>What themes to come will answer. Until then nothing is gained and nothing forbidden.</summary>
public partial class DataEngine
{
    public virtual int decBroWarChance() => 0;
    public virtual bool isBrotherhoodInWar() => d.db.Int("brotherhood", "warStatus") == 2;
    public virtual void broMemberSearchBattle() { }
    public virtual void getBroMemberMatch(string id) => u.waiting = false;
    public virtual void getRTSInitData() { }
}
