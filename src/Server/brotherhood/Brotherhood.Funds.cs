using Quorvel.Client;

namespace Quorvel.Server;

/// <summary>What a brotherhood has: level, bonuses, funds and soldiers.</summary>
internal sealed partial class Brotherhood
{
    /// <summary>Adds the points for a gift to the member's contribution and to the brotherhood's, and updates both levels.</summary>
    public void Credit(string member, long points)
    {
        KeepLevel();
        var giver = Members.Must(member);
        foreach (var field in new[] { "contribution", "totalContribution" }) giver.SetField(field, giver.Long(field) + points);
        giver.SetField("lv", BrotherhoodTables.Level(giver.Long("totalContribution")));
        tree.SetField("totalContribution", tree.Long("totalContribution") + points);
        tree.SetField("lv", BrotherhoodTables.Level(tree.Long("totalContribution")));
    }

    /// <summary>
    /// Keeps a level that was reached under an older table: raises the contribution to what that level requires now. Returns false if that isn't necessary.
    /// </summary>
    public bool KeepLevel()
    {
        var begin = BrotherhoodTables.Begin(tree.Long("lv"));
        if (tree.Long("totalContribution") >= begin) return false;
        tree.SetField("totalContribution", begin);
        return true;
    }

    /// <summary>Raises each buff to the usual level for this brotherhood. Returns false if none was below it.</summary>
    public bool Strengthen()
    {
        var (buffs, raised) = (tree.Must("memberBuff"), false);
        foreach (var index in BrotherhoodTables.Buffs.keys)
        {
            var usual = BrotherhoodTables.UsualBuff(index, tree.Long("lv"));
            if (buffs.Long(index, "curLv") >= usual) continue;
            buffs.SetField(index, Row.Of(("curLv", usual)));
            raised = true;
        }
        return raised;
    }

    /// <summary>Pays from the funds, all or nothing.</summary>
    public void Pay(params ReadOnlySpan<(string Fund, long Amount)> costs)
    {
        foreach (var (fund, amount) in costs)
            if (amount < 0 || tree.Long(fund) < amount) throw new Refusal("verificationFailed");
        foreach (var (fund, amount) in costs) tree.SetField(fund, tree.Long(fund) - amount);
    }

    /// <summary>Adds to a fund, but not beyond the largest number that devices can handle.</summary>
    public void Add(string fund, long amount) => tree.SetField(fund, Math.Min(int.MaxValue, tree.Long(fund) + amount));

    /// <summary>Recounts how many places the soldiers take up.</summary>
    public void CountSoldiers() => tree.Must("barrack").SetField("currentPopulation", Corps.Of(tree["units"]).Places);

    /// <summary>Takes lent soldiers out of the barracks, and adds the loan to the list that all members see.</summary>
    public void Lend(Player borrower, string type, long amount, long at)
    {
        var soldiers = tree.Must("units").Must(type);
        soldiers.SetField("own", soldiers.Long("own") - amount);
        CountSoldiers();
        // Otherwise, a member could hide what he has borrowed by borrowing nothing again and again.
        if (amount > 0) Note("borrowHistory", Row.Of(("username", borrower.Name), ("unitType", type), ("amount", amount), ("ts", at)));
    }

    /// <summary>Takes back the borrowed soldiers whom the player still has; never more than he was lent.</summary>
    private void CallSoldiersHome(Player player)
    {
        var army = player["units"]["broArmy"];
        if (player.Loan is { } lent)
        {
            // All lent soldiers are still alive if the player hasn't fought since the loan, or if his device hasn't yet confirmed that it received them. If he has
            // just fought, his device still counts those who have fallen.
            var left = player.IsLoanWhole || Orders.Has(player, nameof(RemoteDatabaseX.brotherhoodBorrowUnits)) ? lent.Long("amount") : army.Long("own") - player.LentFallen;
            var home = tree.Must("units").Must(lent.Text("unitType"));
            home.SetField("own", home.Long("own") + Math.Clamp(left, 0, lent.Long("amount")));
            CountSoldiers();
            player.EndLoan();
        }
        if (army is { Count: > 0 }) player.Change("units", ("broArmy", BSONObject.obj));
    }
}
