using Quorvel.Client;

namespace Quorvel.Server;

/// <summary>Somebody who takes part in a round.</summary>
internal sealed class Seat(string id)
{
    public string Id => id;
    public bool IsComputer { get; init; }

    /// <summary>Its members are fellows on the map; "" for none.</summary>
    public string Brotherhood { get; set; } = "";

    /// <summary>Computer players of a match have soldiers of this barrack level; 0 for those that the player's record tells.</summary>
    public int Barrack { get; init; }

    /// <summary>Of a computer player: they come back little by little.</summary>
    public Corps Fallen { get; set; }

    /// <summary>When a computer player has attacked him last.</summary>
    public long Attacked { get; set; }

    /// <summary>When the player has sent soldiers last.</summary>
    public long Ordered { get; set; }

    /// <summary>What his places have given since he was paid last, in thousandths.</summary>
    public BSONObject Earned { get; init; } = BSONObject.obj;

    /// <summary>What he has been paid since he entered, in whole pieces.</summary>
    public BSONObject Paid { get; init; } = BSONObject.obj;

    /// <param name="part">In thousandths.</param>
    public void Earn(string kind, long part)
    {
        var sum = 0L;
        Earned.GetField(ref sum, kind);
        Earned.SetField(kind, sum + part);
    }

    /// <summary>What happened while he didn't watch: {"since", "won": [places], "lost": [places], "fallen"}; empty for nothing.</summary>
    public BSONObject Missed { get; set; } = BSONObject.obj;

    /// <summary>What a soldier of each type is worth; null until somebody asks.</summary>
    public long[]? Prices { get; set; }
}
