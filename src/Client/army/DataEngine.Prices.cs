namespace Quorvel.Client;

/// <summary>What soldiers cost, by their strength.</summary>
public partial class DataEngine
{
    /// <summary>Money for a soldier.</summary>
    public virtual int calculatePrice(int atk, int hp) => SoldierPrice.Of(atk, hp);

    /// <summary>Time sand for a soldier.</summary>
    public virtual int calcTrainTime(int price) => SoldierPrice.TrainTime(price);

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
