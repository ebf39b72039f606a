using Quorvel.Client;

namespace Quorvel.Server;

/// <summary>Somebody who takes part in a round on the battle map.</summary>
internal sealed class Seat(string id)
{
    public string Id => id;
    public bool IsComputer { get; init; }

    /// <summary>The id of the player's brotherhood, whose members are his fellows on the map, or "".</summary>
    public string Brotherhood { get; set; } = "";

    /// <summary>
    /// For a computer player in a match, the level of barracks that decides how strong his soldiers are. For everybody else this is 0, and the player's own
    /// record decides.
    /// </summary>
    public int Barrack { get; init; }

    /// <summary>A computer player's fallen soldiers. They come back little by little.</summary>
    public Corps Fallen { get; set; }

    /// <summary>When a computer player last attacked the player.</summary>
    public long Attacked { get; set; }

    /// <summary>When the player last sent soldiers.</summary>
    public long Ordered { get; set; }

    /// <summary>What the player's places have given since he was last paid, in thousandths.</summary>
    public BSONObject Earned { get; init; } = BSONObject.obj;

    /// <summary>What the player has been paid since he entered, in whole numbers.</summary>
    public BSONObject Paid { get; init; } = BSONObject.obj;

    /// <param name="part">In thousandths.</param>
    public void Earn(string kind, long part)
    {
        var sum = 0L;
        Earned.GetField(ref sum, kind);
        Earned.SetField(kind, sum + part);
    }

    /// <summary>What happened while the player wasn't watching: {"since", "won": [places], "lost": [places], "fallen"}; empty if nothing happened.</summary>
    public BSONObject Missed { get; set; } = BSONObject.obj;

    /// <summary>What a soldier of each type is worth; null until this is needed.</summary>
    public long[]? Prices { get; set; }
}
