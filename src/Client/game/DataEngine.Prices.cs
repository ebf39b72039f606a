namespace Quorvel.Client;

/// <summary>What soldiers cost, by their strength.</summary>
public partial class DataEngine
{
    /// <summary>Money for a soldier. Above 100 the last digit is cut, above 1000 the last two.</summary>
    public virtual int calculatePrice(int atk, int hp)
    {
        var price = Round.ToInt(atk + hp / 2.76f);
        return price switch
        {
            <= 100 => price,
            < 1000 => price / 10 * 10,
            _ => price / 100 * 100,
        };
    }

    /// <summary>Time sand for a soldier.</summary>
    public virtual int calcTrainTime(int price) => Round.ToInt(Math.Pow(price, 0.556f) * 2.3f);

    /// <summary>Sets the prices of an army's six unit types by what their soldiers can do now; the player's own army without an argument.</summary>
    public virtual void updateUnitPrice(XSONObject x = null)
    {
        foreach (var type in Names.Units)
        {
            var soldiers = (x ?? d.db)["units"][type];
            soldiers.SetField("price", calculatePrice(soldiers.Int("atk"), soldiers.Int("health")));
        }
    }

    /// <summary>Sets the training times of an army by its prices.</summary>
    public virtual void updateUnitTrainTime(XSONObject x = null)
    {
        foreach (var type in Names.Units)
        {
            var soldiers = (x ?? d.db)["units"][type];
            soldiers["trainTime"].SetNumber(calcTrainTime(soldiers.Int("price")));
        }
    }

    /// <summary>What the city's camps full of the present soldiers would be worth: the player's strength in one number.</summary>
    public virtual long calcMilitaryPower()
    {
        var squad = Names.Units.Sum(type => getUnitPopulationByTypePhase(type, d.db.Int("units", type, "unitPhase")));
        if (squad == 0)
        {
            xDebug.LogError("singleSquadPopulation =0 战斗力设置为0 ");
            return 0;
        }
        var squads = Round.ToInt((float)getMaxPopulation() / squad);
        var value = Names.Units.Sum(type => d.db.Long("units", type, "price"));
        xDebug.LogError("战斗力 " + squads + " " + value);
        return squads * value;
    }
}
