namespace Quorvel.Client;

/// <summary>What soldiers cost. The stronger they are, the higher the price.</summary>
public partial class DataEngine
{
    /// <summary>What a soldier costs in money.</summary>
    public virtual int calculatePrice(int atk, int hp) => SoldierPrice.Of(atk, hp);

    /// <summary>What a soldier of the given price costs in time sand.</summary>
    public virtual int calcTrainTime(int price) => SoldierPrice.TrainTime(price);

    /// <summary>
    /// Sets the price of each type of soldiers in an army according to their current strength. Without an argument, it's the player's own army.
    /// </summary>
    public virtual void updateUnitPrice(XSONObject x = null)
    {
        foreach (var type in Names.Units)
        {
            var soldiers = (x ?? d.db)["units"][type];
            soldiers.SetField("price", calculatePrice(soldiers.Int("atk"), soldiers.Int("health")));
        }
    }

    /// <summary>Updates what an army's soldiers cost in time sand, which depends on their price in money.</summary>
    public virtual void updateUnitTrainTime(XSONObject x = null)
    {
        foreach (var type in Names.Units)
        {
            var soldiers = (x ?? d.db)["units"][type];
            soldiers["trainTime"].SetNumber(calcTrainTime(soldiers.Int("price")));
        }
    }

    /// <summary>The player's strength: what his army would be worth if it filled all camps and had equally many soldiers of each type.</summary>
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
