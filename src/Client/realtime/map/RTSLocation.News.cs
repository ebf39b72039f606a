using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>What the player hears of his places and of his fights, wherever on the map he looks.</summary>
public partial class RTSLocation
{
    /// <summary>How the player took part in a fight here when the place was shown last.</summary>
    private Part lastPart;

    private enum Part { None, Defender, Attacker }

    /// <summary>A fight's key names the attacker first.</summary>
    private Part part => dynCityPointer.At("battleKeys")?.keys.FirstOrDefault(fight => fight.Contains(i.d.uuid, StringComparison.Ordinal)) is not { } own ? Part.None
        : own.StartsWith(i.d.uuid, StringComparison.Ordinal) ? Part.Attacker : Part.Defender;

    /// <param name="before">Who held it when it was shown last, or null when nobody looked.</param>
    private void tellOwn(string before)
    {
        var (was, now, isOwn, wasOwn) = (lastPart, part, owner == i.d.uuid, before == i.d.uuid);
        lastPart = now;
        if (before is null) return;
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
        string about(string key) => i.lng.getText(key).Replace("[1]", getLocationName());
    }
}
