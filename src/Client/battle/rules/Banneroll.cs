namespace Quorvel.Client;

/// <summary>
/// A battle between two players' records, fought in one go: set it up, call <see cref="toBattle"/>, then a finale such as
/// <see cref="generateBattleFinale"/>. The device and the server both fight their battles with this class.
/// </summary>
public partial class Banneroll
{
    /// <summary>The game state of the attacker, with the settings that apply to both sides.</summary>
    public DataEngine de;

    /// <summary>The attacker and the defender.</summary>
    public Army i, o;

    /// <summary>The records of both sides. The soldiers whom the defender hides are removed from his record.</summary>
    public XSONObject attacker, defender;

    public string mode, oppID;
    private BattleKind kind => de.getBattleKind(mode);
    public bool ignoreShield;

    /// <summary>The attacker's soldiers as they set out.</summary>
    public BSONObject attackerUnitsCache;

    /// <summary>Creates the generator of all random numbers in a battle.</summary>
    public Func<Random> dealer = () => new Random();

    public Random random;

    public virtual void initNormalPVP(XSONObject att, XSONObject def, string m, string id, bool ignoreS)
    {
        ignoreShield = ignoreS;
        setUp(att, def, m, id, trained: true);
    }

    /// <summary>Sets up a battle against the computer, whose soldiers know neither strategies nor magic.</summary>
    public virtual void initNormalPVE(XSONObject att, XSONObject def, string m, string id) => setUp(att, def, m, id, trained: false);

    public virtual void initBroPVP(XSONObject att, XSONObject def, string m, string id, int type) => setUp(att, def, m, id, trained: true);

    private void setUp(XSONObject att, XSONObject def, string m, string id, bool trained)
    {
        attackerUnitsCache = att["units"].ToBSONObject();
        (round, random, mode, oppID, attacker, defender) = (0, dealer(), m, id, att, def);

        i = new Army { username = de.d.db.Text("playerInfo", "username") };
        de.updateUnitPrice();
        initStrategy(att, i);
        initBuff(att, i);
        o = new Army { username = def.Text("playerInfo", "username") };
        if (trained)
        {
            de.updateUnitPrice(def);
            initStrategy(def, o);
            initBuff(def, o);
        }
        else
        {
            initZeroStrategy(o);
            initZeroBuff(o);
        }
        de.bm.updateNormalArmyBuff(i, o);

        initLegions(att, i, "attacker");
        initLegions(def, o, "defender");
        calcArmyValue(i);
        calcArmyValue(o);
        valid = i.validRatio;
    }

    /// <summary>Masks a number in the same way as <see cref="Masked"/>; decode reads it back.</summary>
    public virtual int encode(int number) => number ^ unchecked((int)XSONObject.memkey);
    public virtual long encode(long number) => encode(unchecked((int)number));
    public virtual int decode(int number) => encode(number);
    public virtual long decode(long number) => encode(number);

    /// <summary>The part of a defender's soldiers that he doesn't hide from attackers: at least a tenth.</summary>
    internal static float Shown(XSONObject player) => player.Int("playerInfo", "militaryReduce") is < 90 and var hidden ? 1 - hidden / 100f : 0.1f;
}
