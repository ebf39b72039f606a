using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>What the player hears of his places and of his fights, wherever on the map he looks.</summary>
public partial class RTSLocation
{
    /// <summary>How the player took part in a fight here when the place was shown last.</summary>
    private Part lastPart;

    /// <summary>When the player's weapon here is ready; 0 once he has been told, and where he has none.</summary>
    private long weaponReady;

    private enum Part { None, Defender, Attacker }

    /// <summary>A fight's key names the attacker first.</summary>
    private Part part => dynCityPointer.At("battleKeys")?.keys.FirstOrDefault(fight => fight.Contains(i.d.uuid, StringComparison.Ordinal)) is not { } own ? Part.None
        : own.StartsWith(i.d.uuid, StringComparison.Ordinal) ? Part.Attacker : Part.Defender;

    /// <param name="before">Who held it when it was shown last, or null when nobody looked.</param>
    private void tellOwn(string before)
    {
        var (was, now, isOwn, wasOwn) = (lastPart, part, owner == i.d.uuid, before == i.d.uuid);
        lastPart = now;
        if (dynPlayerPointer.Long("weaponAvailableUntil") is var ready && ready > rtsMap.now) weaponReady = ready;
        if (!isOwn) weaponReady = 0;
        // The end of the war stops fights that nobody has won.
        if (before is null || rtsMap.isOver) return;
        if (isOwn && !wasOwn)
        {
            // A victory over somebody is a great moment.
            if (before == "") tell("PlaceWon", "green");
            else u.celebrate(about("PlaceWon"), "BtnTrain", "success");
        }
        else if (wasOwn && !isOwn) tell("PlaceLost", "red");
        else if (now == Part.Defender && was == Part.None) tell("PlaceAttacked", "red");
        else if (now == Part.None && was != Part.None && before == owner) tell(was == Part.Defender ? "PlaceHeld" : "AttackFailed", was == Part.Defender ? "green" : "red");

        void tell(string key, string color) => u.toast(about(key), color);
    }

    private void tellWeapon()
    {
        if (weaponReady == 0 || weaponReady > rtsMap.now) return;
        weaponReady = 0;
        u.toast(about("StrikeReady"), "green");
    }

    private string about(string key) => i.lng.getText(key).Replace("[1]", getLocationName());
}
