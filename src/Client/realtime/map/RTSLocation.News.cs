using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>Tells the player about his places and his fights, even if he is looking at a different part of the map.</summary>
public partial class RTSLocation
{
    /// <summary>The player's fight here when the place was last shown: "attacker:defender", or "".</summary>
    private string lastFight = "";

    /// <summary>
    /// The march that attacked here when the place was last shown, or "". If the enemies become members of the same brotherhood, its fight goes on, but nobody wins it.
    /// </summary>
    private string lastAttack = "";

    /// <summary>When the player's weapon here will be ready; 0 if he has none here or has already been told.</summary>
    private long weaponReady;

    /// <summary>The defeats that the player has been told about: the ids of the marches on which his survivors retreat.</summary>
    private readonly HashSet<string> toldDefeats = [];

    private string fight => dynCityPointer.At("battleKeys")?.keys.FirstOrDefault(key => key.Contains(i.d.uuid, StringComparison.Ordinal)) ?? "";

    /// <param name="before">Who held the place when it was last shown; null if the map has just been opened.</param>
    private void tellOwn(string before)
    {
        var (was, now, isOwn, wasOwn) = (lastFight, fight, owner == i.d.uuid, before == i.d.uuid);
        var goesOn = lastAttack != "" && lastAttack == dynCityPointer.Text("fight");
        (lastFight, lastAttack) = (now, dynCityPointer.Text("fight"));
        if (dynPlayerPointer.Long("weaponAvailableUntil") is var ready && ready > rtsMap.now) weaponReady = ready;
        if (!isOwn) weaponReady = 0;
        // When the war ends, the remaining fights stop, and nobody wins them.
        if (i.isArenaOver) return;
        // If the player wasn't looking at the map, he is still told about a defeat while his soldiers are on their way back.
        var isBeaten = tellDefeat();
        if (before is null) return;
        if (isOwn && !wasOwn)
        {
            // Taking a place from somebody is a great moment; taking a free one isn't.
            if (before == "") tell("PlaceWon", "green");
            else u.celebrate(about("PlaceWon"), "BtnTrain", "success");
        }
        else if (wasOwn && !isOwn)
        {
            if (!isBeaten) tell(owner == "" ? "PlaceLost" : "PlaceLostTo", "red");
        }
        // The player has lost all his soldiers in a fight in which he defended somebody else's place.
        else if (was != "" && before != owner && attacker(was) == owner && !isBeaten) tell("CityDefenceLost", "red");
        else if (was != "" && attacker(was) != attacker(now) && before == owner && !isBeaten && !goesOn)
            tell(attacker(was) == i.d.uuid ? "AttackLost" : "PlaceHeld", attacker(was) == i.d.uuid ? "red" : "green");
        // The next enemy may attack as soon as the previous one is beaten, so the player may get this message right after one of those above.
        if (now != "" && attacker(now) != attacker(was) && attacker(now) != i.d.uuid) tell("PlaceAttacked", "red");

        void tell(string key, string color) => u.toast(about(key), color);

        static string attacker(string fight) => fight.Split(':')[0];
    }

    /// <summary>Tells the player why his soldiers are retreating from here, and how many are left. Returns false if there is nothing new to tell.</summary>
    private bool tellDefeat()
    {
        var isBeaten = false;
        foreach (var city in rtsMap.arenaDataPointer["player"]["cities"].list)
            foreach (var id in city.Keys("marchData"))
            {
                var march = city["marchData"][id];
                var helped = march.HasField("fallenHelpers");
                if (march.Text("sourceCity") != locationID || !helped && !march.HasField("fallen") || !toldDefeats.Add(id)) continue;
                var (fallen, left) = (march.Long(helped ? "fallenHelpers" : "fallen"), march["units"].list.Sum(static unit => unit.Long("own")));
                u.toastMsg.celebrate(about(helped ? "CityDefenceLost" : !march.Flag("held") ? "AttackFailed" : owner == "" ? "PlaceLost" : "PlaceLostTo") + "\n" + i.lng.getText("AttackLosses").Replace("[1]", u.getNumberText(fallen)).Replace("[2]", u.getNumberText(left)), "red", "mapBeaten", "defeat", null);
                isBeaten = true;
            }
        return isBeaten;
    }

    private void tellWeapon()
    {
        if (weaponReady == 0 || weaponReady > rtsMap.now) return;
        weaponReady = 0;
        u.toast(about("StrikeReady"), "green");
    }

    /// <summary>A text about this place: [1] is its name, and [2] its holder's.</summary>
    private string about(string key) => i.lng.getText(key).Replace("[1]", getLocationName()).Replace("[2]", u.getTypedText(ownerInfo.Text("username")));
}
