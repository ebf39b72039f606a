namespace Quorvel.Client;

/// <summary>The brotherhood lends each member soldiers of one type, who fight alongside his own.</summary>
public partial class DataEngine
{
    /// <param name="population">How much of the player's limit for borrowed soldiers the loan uses up.</param>
    public virtual void borrowBroUnits(string unitType, int amount, int population)
    {
        if (brotherhood.At("units", unitType) is null) return;
        order(nameof(r.brotherhoodBorrowUnits), XSONObject.obj.With(
            ("mode", "borrowUnits"), ("username", d.username), ("unitType", unitType), ("amount", amount), ("borrowPopulation", population)), XSONObject.obj);
    }

    /// <summary>Whether the player has borrowed soldiers, or has asked for them.</summary>
    internal bool hasLoan => getBroBorrowedPopulation() > 0 || isOrdered(nameof(r.brotherhoodBorrowUnits));

    public virtual void brotherhoodBorrowUnitsCallback(BSONObject reply)
    {
        if (!succeeded(reply))
        {
            // Other members have borrowed these soldiers first.
            u.toast(lng.getText("BorrowLate"), "red");
            return;
        }
        takeBroData(reply, nameof(brotherhoodBorrowUnitsCallback));
        if (reply["order"] is not { } loan || brotherhood.At("units", loan["unitType"].str) is not { } lender) return;
        var army = lender.deepClone();
        army.Set(("unitType", loan["unitType"].str), ("own", d.db.Int("units", "broArmy", "own") + loan["amount"].n));
        d.db["units"].SetField("broArmy", army);
        setDailyTaskNumber("task10", 1);
        u.toast(lng.getText("BroBorowed"), "green");
    }
}
