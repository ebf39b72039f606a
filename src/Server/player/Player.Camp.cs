using Quorvel.Client;

namespace Quorvel.Server;

/// <summary>Soldiers that a sync record has just taken off the player's camp: so many may march from there, and no more.</summary>
public sealed partial class Player
{
    private const string Ready = "mustered";

    internal void Muster(BSONObject units)
    {
        var ready = this[Ready] ?? BSONObject.obj;
        foreach (var type in units.keys) ready.SetField(type, (ready[type]?.n ?? 0) + Math.Max(0, units[type]["own"]?.n ?? 0));
        Replace(Ready, ready);
    }

    /// <summary>Sends soldiers of a type off, and returns how many there were.</summary>
    internal long March(string type, long wanted)
    {
        var ready = this[Ready] ?? BSONObject.obj;
        var marching = Math.Clamp(wanted, 0, ready[type]?.n ?? 0);
        if (marching == 0) return 0;
        ready.SetField(type, ready[type].n - marching);
        Replace(Ready, ready);
        return marching;
    }
}
