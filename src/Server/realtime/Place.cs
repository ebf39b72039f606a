using System.Collections.Immutable;
using System.Runtime.InteropServices;

namespace Quorvel.Server;

/// <summary>Soldiers of one player who rest in a place.</summary>
internal readonly record struct Garrison(string Owner, Corps Soldiers);

/// <summary>
/// A place on the battle map, as it is now. Each change makes a new record, so that it can be compared with the one that devices have. Only <see cref="Left"/>
/// and <see cref="Troops"/>, which change every minute, may be changed within a record, and only before any device has been shown that record.
/// </summary>
internal sealed record Place(string Id)
{
    /// <summary>What the place gives its holder: a resource, a weapon, or armies that are stronger or faster by <see cref="Percent"/>.</summary>
    public string Bonus { get; init; } = "";
    public long Percent { get; init; }

    /// <summary>What the place can still pay, in thousandths: honor is paid in small parts.</summary>
    public long Left { get; set; }

    /// <summary>What the place can still pay in whole pieces, as clients show it.</summary>
    public long Stock => Left / 1000;

    public long Points { get; init; }

    /// <summary>The id of the player who holds the place, or "".</summary>
    public string Holder { get; init; } = "";
    public long Since { get; init; }
    public string Memo { get; init; } = "";

    /// <summary>When the place's weapon is ready.</summary>
    public long Armed { get; init; }

    /// <summary>The last strike on the place: when it was ordered, who ordered it, and when it hits. After that, <see cref="Hit"/> is 0.</summary>
    public long Struck { get; init; }
    public string Striker { get; init; } = "";
    public long Hit { get; init; }

    /// <summary>The ids of the march that fights here and of its owner. <see cref="Fight"/> is "" if no march fights here.</summary>
    public string Fight { get; init; } = "";
    public string Attacker { get; init; } = "";

    /// <summary>When the present fight ends or, if there is none, when the last one ended.</summary>
    public long FightEnds { get; init; }

    /// <summary>How hard the place is to take: 0 without troops, otherwise 1 to 9.</summary>
    public long Guard { get; init; }

    /// <summary>The version of the map in which this place last changed.</summary>
    public long Version { get; init; }

    public ImmutableArray<Garrison> Troops { get; set; } = [];

    /// <summary>When the next thing happens here by itself: the end of a fight, or the hit of a strike.</summary>
    public long Due => Math.Min(Fight == "" ? long.MaxValue : FightEnds, Hit == 0 ? long.MaxValue : Hit);

    public Corps Of(string owner)
    {
        foreach (var garrison in Troops)
            if (garrison.Owner == owner) return garrison.Soldiers;
        return default;
    }

    /// <summary>The same place, with the owner's troops replaced by these soldiers.</summary>
    public Place With(string owner, Corps soldiers) => this with { Troops = TroopsWith([new(owner, soldiers)]) };

    /// <summary>The troops that rest here, after those of some owners have been replaced by the given ones.</summary>
    public ImmutableArray<Garrison> TroopsWith(ReadOnlySpan<Garrison> changed)
    {
        var count = 0;
        foreach (var garrison in Troops)
            if (!Includes(changed, garrison.Owner)) count++;
        foreach (var garrison in changed)
            if (!garrison.Soldiers.IsEmpty) count++;
        var (troops, at) = (new Garrison[count], 0);
        foreach (var garrison in Troops)
            if (!Includes(changed, garrison.Owner)) troops[at++] = garrison;
        foreach (var garrison in changed)
            if (!garrison.Soldiers.IsEmpty) troops[at++] = garrison;
        return ImmutableCollectionsMarshal.AsImmutableArray(troops);
    }

    private static bool Includes(ReadOnlySpan<Garrison> garrisons, string owner)
    {
        foreach (var garrison in garrisons)
            if (garrison.Owner == owner) return true;
        return false;
    }
}
