namespace Quorvel.Client;

/// <summary>
/// Before a battle, a bar shows how strong the two armies are compared with each other. To find out how much of it is the player's, the device fights
/// the battle a number of times in advance. An army that wins about half of these battles gets half of the bar.
/// </summary>
public partial class DataEngine
{
    private const int Rehearsals = 40;

    public virtual float getArmyShare(string mode, string id)
    {
        if (getBattleKind(mode).getOppArmy(id) is not { } opponent) return 0.5f;
        // The battle removes the opponent's hidden soldiers from his record, so it gets a copy.
        var defender = XSONObject.obj.With(("playerInfo", opponent["playerInfo"]), ("units", opponent["units"].deepClone()), ("strategies", opponent.At("strategies")), ("buff", opponent.At("buff")));
        return getArmyShare(mode, d.db, defender, getBattleKind(mode).isOppTrained, getStarRate(1) / 100f);
    }

    /// <summary>
    /// The player's part of the bar when he sends soldiers to a city of the world. The city falls when half of its garrison is gone.
    /// </summary>
    /// <param name="garrison">What is left of the garrison. Only the numbers and phases of its soldiers are known.</param>
    public float getSiegeShare(XSONObject marching, XSONObject garrison, XSONObject whole)
    {
        var defender = guards(garrison);
        var (left, sent) = ((float)calcArmyValue(defender), calcArmyValue(guards(whole)));
        var attacker = marchingArmy(type => marching.Long(type, "own"));
        bm.updateUnitAttack(attacker);
        return getArmyShare("worldWar", attacker, defender, false, left == 0 ? 0 : Math.Max(0, 1 - sent / 2 / left));
    }

    /// <param name="needed">The share of the defenders that the attacker must destroy to win.</param>
    private float getArmyShare(string mode, XSONObject attacker, XSONObject defender, bool trained, float needed)
    {
        // The random numbers are the same each time, so that the bar doesn't jump.
        var battle = new Banneroll { de = this, dealer = static () => new Random(1) };
        if (trained) battle.initNormalPVP(attacker, defender, mode, "", false);
        else battle.initNormalPVE(attacker, defender, mode, "");
        if (battle.i.value == 0) return 0;
        var (won, destroyed) = battle.Rehearse(Rehearsals, needed);
        return destroyed == 0 ? 0 : (won + destroyed / (destroyed + needed)) / 2;
    }

    private XSONObject guards(XSONObject garrison)
    {
        var units = XSONObject.obj;
        foreach (var type in Names.Units)
        {
            var phases = Names.PhasesOf(type);
            var (atk, health) = (0, 0);
            foreach (var soldier in phases[..Math.Min(garrison.Int(type, "unitPhase"), phases.Length)])
            {
                atk += d.db.Int("Units", soldier, "atk");
                health += d.db.Int("Units", soldier, "health");
            }
            units.AddField(type, computerSoldiers(garrison.Long(type, "unitPhase"), garrison.Long(type, "own"), atk, health));
        }
        return XSONObject.obj.With(("units", units));
    }
}
