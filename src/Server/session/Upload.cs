using Quorvel.Client;

namespace Quorvel.Server;

/// <summary>Writes the uploaded data of a heartbeat to the player's database.</summary>
internal static class Upload
{
    /// <summary>Fields that aren't stored: those about the client itself, and those that only the server sets.</summary>
    private static readonly HashSet<string> ignored =
        ["platform", "clientMilitaryPower", "localUBID", "worldWarVersion", "resetMilitaryReduce", .. DatabasePart.ServersFields, .. Gifts.Notes];

    /// <summary>The most characters that a spy report or the message about a prize may have. They usually have about 400.</summary>
    private const int LongestReport = 1500;

    public static void Store(Player player, BSONObject data)
    {
        player.NoteStanding();
        var (claims, letters) = (new Claims(player, data), LettersOfNew(player, data));
        foreach (var name in data.keys)
        {
            var value = data[name];
            if (value is null || value.IsNull || ignored.Contains(name) || name.StartsWith("with", StringComparison.Ordinal)) continue;
            if (DatabasePart.Find(name) is { } part)
            {
                if (part.Upload is { } form && value.IsObject) Take(player, name, form, value);
            }
            else File(player, name, value);
        }
        if (data.HasField("resetMilitaryReduce")) player["playerInfo"].SetField("militaryReduce", 0);
        // Devices never upload these two fields. Each device computes them itself, so the server has to do the same.
        var info = player["playerInfo"];
        info.Set(("palaceLv", player["buildings"].Long("palaceLv")), ("prestigeLv", (long)UIEngine.levelBy(info.Long("prestige"))));
        claims.Bound();
        player.Keep("playerInfo");
        Bound(player, "playerInfo");
        if (!player.HasTimeToGrow(LettersOfNew(player, data) - letters)) throw Refusal.To(player, "more than a new city has had time for");
        if (data["syncKeys"] is { IsObject: true } keys) player.Settle(keys);
        player.LoseAgain(name => data[name] is { IsObject: true });
    }

    /// <summary>Stores an uploaded value in the section of the database that it belongs to.</summary>
    private static void File(Player player, string name, BSONObject value)
    {
        switch (name)
        {
            case "matchBattling" or "matchBattlingTime" or "matchBattlingUntil" or "battleCount" or "aiNextAvaiable" or "aiBattleCount":
                if (!value.isContainer) Set(player, "battles", name, value);
                break;
            case "scrollUpgrading" or "scrollHarvestTime" or "scrollHarvestScrollType" or "scrollHarvestScrollID" or "scrollHarvestScrollLv"
                or "scrollFallbackScrollLv":
                if (!value.isContainer) Set(player, "scrolls", char.ToLowerInvariant(name[6]) + name[7..], value);
                break;
            case "rtsMaxPopulation" or "rtsCurrentPopulation":
                player["playerInfo"].Must("rts").SetField(char.ToLowerInvariant(name[3]) + name[4..], value);
                break;
            case "spyReports":
                foreach (var report in value.list.Where(IsReport)) player.FileSpies(report);
                break;
            case "nationPrize":
                if (IsReport(value)) player.FilePrize(value);
                break;
            case "favList":
                FileFavourites(player, value);
                break;
            case "playerItems":
                Set(player, "playerInfo", "items", value);
                break;
            case "syncKeys":
                if (value.IsObject) Set(player, "playerInfo", name, RecordRoom.Newest(player, value));
                break;
            default:
                if (name.Length == 9 && name.EndsWith("Version", StringComparison.Ordinal)) player["playerInfo"].Must("lngVersions").SetField(name, value);
                else Set(player, "playerInfo", name, value);
                break;
        }
    }

    private static bool IsReport(BSONObject tree) => Letters(tree) <= LongestReport;

    internal static int Letters(BSONObject tree)
    {
        using var text = tree.ToBuffer();
        return text.Text.Length;
    }

    /// <summary>Stores the player's favorite cities. Other lists of cities aren't stored, because a new device can make them by itself.</summary>
    private static void FileFavourites(Player player, BSONObject chosen)
    {
        var known = chosen.list.Select(city => city.Text()).Where(id => GeographyTables.Cities.HasField(id)).Take(DataEngine.MostFavourites).ToList();
        player.Change("citiesCache", ("favList", Row.List(known)), ("fav", Row.Each(known.Distinct(), _ => 1)));
    }

    private static void Take(Player player, string part, DatabasePart.UploadForm form, BSONObject content)
    {
        if (form.Fields is { } fields)
        {
            foreach (var field in fields)
                if (content[field] is { isContainer: false } value) Set(player, part, field, value);
            return;
        }
        if (!form.GrowsWithTable) player.Replace(part, content);
        else
            foreach (var entry in content.keys) Set(player, part, entry, content.Must(entry));
        Bound(player, part);
    }

    /// <summary>Refuses an upload that makes a section too long. Otherwise, a record could grow a little with each request, without end.</summary>
    private static void Bound(Player player, string section)
    {
        if (Letters(player, section) > RecordRoom.Of(player, section)) throw Refusal.To(player, $"more \"{section}\" than a city can have");
    }

    /// <summary>For a new city, the length of all sections that the upload changes, in characters; 0 for any other city.</summary>
    private static long LettersOfNew(Player player, BSONObject data) =>
        player.IsNewCity ? data.keys.Where(static name => DatabasePart.Find(name)?.Upload is not null).Append("playerInfo").Sum(section => Letters(player, section)) : 0;

    private static long Letters(Player player, string section) => Letters(player[section]);

    private static void Set(Player player, string section, string field, BSONObject value)
    {
        var tree = player[section];
        if (!value.isContainer && value.Equals(tree[field])) return;
        tree.SetField(field, value);
        player.Keep(section);
    }
}
