using Quorvel.Client;

namespace Quorvel.Server;

/// <summary>The soldiers whom the brotherhood has lent the player last: their type, how many they were, and how strong.</summary>
public sealed partial class Player
{
    /// <summary>In the section "interact"; "untried" means that he has been in no battle since.</summary>
    private const string Lent = "lent", Untried = "untried";

    /// <summary>Null for none.</summary>
    internal BSONObject? Loan => SectionOrNull("interact")?[Lent];

    /// <summary>None of them can have fallen yet. Older loans don't say, so theirs may have.</summary>
    internal bool IsLoanWhole => Loan.Flag(Untried) && Loan.Long("amount") > 0;

    /// <summary>How strong they can be at most. Whoever hears late that he got them takes them as they are in the barracks by then.</summary>
    internal long LentStrength(string stat) => Math.Max(Loan.Long(stat), world.Brotherhoods.Find(Brotherhood)?.Tree.Long("units", Loan.Text("unitType"), stat) ?? 0);

    /// <param name="lender">The soldiers of that type in the brotherhood's barracks.</param>
    internal void Borrow(string type, long amount, BSONObject lender)
    {
        this["interact"].SetField(Lent, Row.Each(Names.Stats, stat => lender.Long(stat)).Set(("unitType", type), ("amount", amount), (Untried, true)));
        Keep("interact");
    }

    /// <summary>The loan is over. The caller keeps the section.</summary>
    internal void EndLoan() => this["interact"].RemoveField(Lent);

    /// <summary>The player has been in a battle, in which they may have fallen.</summary>
    private void TryLoan()
    {
        if (!Loan.Flag(Untried)) return;
        Loan?.RemoveField(Untried);
        Keep("interact");
    }
}
