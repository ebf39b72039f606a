namespace Quorvel.Client;

/// <summary>The brotherhood lends each member soldiers of one type, who fight beside his own.</summary>
public partial class DataEngine
{
    /// <param name="population">The places that they take, of those that a member may fill with borrowed soldiers.</param>
    public virtual void borrowBroUnits(string unitType, int amount, int population)
    {
        if (brotherhood.At("units", unitType) is not { } lender) return;
        var army = lender.deepClone();
        army.Set(("unitType", unitType), ("own", d.db.Int("units", "broArmy", "own") + amount));
        d.db["units"].SetField("broArmy", army);
        lender["own"].IncNumber(-amount);
        updateBroCurrentPopulation();
        setDailyTaskNumber("task10", 1);
        orderFromBrotherhood(nameof(r.brotherhoodBorrowUnits), Row.Of(
            ("mode", "borrowUnits"), ("username", d.username), ("unitType", unitType), ("amount", amount), ("borrowPopulation", population),
            ("syncKey", Guid.NewGuid().ToString())));
        tellSoon();
    }

    public virtual void brotherhoodBorrowUnitsCallback(BSONObject reply)
    {
        if (endBroOrder(reply) is not { } loan) return;
        if (succeeded(reply))
        {
            u.toast(lng.getText("BroBorowed"), "green");
            return;
        }
        // The others were faster: the soldiers never came.
        var (type, amount) = (loan.Text("unitType"), loan.Int("amount"));
        if (d.db.At("units", "broArmy") is { } army && army.Text("unitType") == type)
        {
            army.SetField("own", Math.Max(0, army.Int("own") - amount));
            if (army.Int("own") == 0) d.db["units"].SetField("broArmy", XSONObject.obj);
        }
        if (brotherhood.At("units", type) is { } lender)
        {
            lender["own"].IncNumber(amount);
            updateBroCurrentPopulation();
        }
        u.toast(lng.getText("BorrowLate"), "red");
    }
}
