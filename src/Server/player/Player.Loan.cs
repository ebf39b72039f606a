using Quorvel.Client;

namespace Quorvel.Server;

/// <summary>The newest loan of soldiers from the player's brotherhood: their type, their number and their strength.</summary>
public sealed partial class Player
{
    /// <summary>The loan's record in the section "interact". There, "untried" means that the player has been in no battle since the loan.</summary>
    private const string Lent = "lent", Untried = "untried";

    internal BSONObject? Loan => SectionOrNull("interact")?[Lent];

    /// <summary>True if none of the lent soldiers can have fallen yet.</summary>
    internal bool IsLoanWhole => Loan.Flag(Untried) && Loan.Long("amount") > 0;

    /// <summary>
    /// The greatest strength that the lent soldiers can have. If the device learns of the loan late, it gives them the strength that the soldiers in
    /// the barracks have by then.
    /// </summary>
    internal long LentStrength(string stat) => Math.Max(Loan.Long(stat), world.Brotherhoods.Find(Brotherhood)?.Tree.Long("units", Loan.Text("unitType"), stat) ?? 0);

    /// <param name="lender">The soldiers of that type in the brotherhood's barracks.</param>
    internal void Borrow(string type, long amount, BSONObject lender) =>
        Change("interact", (Lent, Row.Each(Names.Stats, stat => lender.Long(stat)).Set(("unitType", type), ("amount", amount), (Untried, true))));

    /// <summary>Ends the loan. The caller then has to <see cref="Keep"/> the section.</summary>
    internal void EndLoan() => this["interact"].RemoveField(Lent);

    /// <summary>Notes that the player has been in a battle, in which lent soldiers may have fallen.</summary>
    private void TryLoan()
    {
        if (!Loan.Flag(Untried)) return;
        Loan?.RemoveField(Untried);
        Keep("interact");
    }
}
