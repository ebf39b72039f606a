/*
 * Turns tab-separated lists of nations, cities and towns into five JSON tables and packs each one
 * as bytes. Read fills the shared lists and collects faults in Errors rather than stopping at the
 * first. Some faulty rows stay in the lists, so Errors must be empty before the result of Tables
 * is used. Tables builds its JSON from those lists while it is enumerated, and Encipher, which
 * needs no instance, compresses and encrypts one table at a time.
 */
using System.Globalization;
using System.IO.Compression;
using System.Security.Cryptography;
using System.Text;

namespace Quorvel.Pack;

/// <summary>Reads the lists of the world's great cities, towns and nations, and turns them into the five tables that the game loads.</summary>
public sealed class WorldTables
{
    /// <summary>The numbers of the two classes of cities that can be fought over.</summary>
    private const int Great = 10, Town = 11;

    /// <summary>
    /// The numbers of inhabitants, in thousands, at which a great city gets its second to fifth star. A capital gets an extra star. A town
    /// always has exactly one star.
    /// </summary>
    private static readonly int[] StarSizes = [300, 1000, 3000, 8000];

    private readonly List<City> cities = [];
    /// <summary>
    /// Shared by both city files, because great cities and towns become keys of the same object,
    /// "citiesHash".
    /// </summary>
    private readonly HashSet<string> ids = [];
    private readonly List<Nation> nations = [];

    public List<string> Errors { get; } = [];

    public void Read(string nationFile, IEnumerable<string> nationLines, string cityFile, IEnumerable<string> cityLines, string townFile, IEnumerable<string> townLines)
    {
        // Nations come first, since ReadCities looks up the nation of each city in this list.
        foreach (var (place, cells) in Rows(nationFile, nationLines, 3))
        {
            nations.Add(new Nation(cells[0], cells[1], cells[2]));
            if (nations.Count(nation => nation.Code == cells[0]) > 1) Report(place, $"{cells[0]} is there twice");
        }

        ReadCities(cityFile, cityLines, Great);
        ReadCities(townFile, townLines, Town);

        // This has to wait until the cities are read. A town doesn't count as a capital, and the
        // fault names only the file because a Nation doesn't keep its line.
        foreach (var nation in nations)
        {
            if (!cities.Any(city => city.Id == nation.Capital && city.Nation == nation.Code && city.Class == Great))
                Report(nationFile, $"the capital of {nation.Code}, {nation.Capital}, isn't one of its great cities");
        }
    }

    private void ReadCities(string file, IEnumerable<string> lines, int ofClass)
    {
        foreach (var (place, cells) in Rows(file, lines, 7))
        {
            // A cell that isn't an integer becomes int.MaxValue, which lies outside the range of
            // all four columns, so the checks below report it.
            var numbers = cells[3..].Select(cell => int.TryParse(cell, CultureInfo.InvariantCulture, out var n) ? n : int.MaxValue).ToArray();
            var city = new City(cells[0], cells[1], cells[2], numbers[0], numbers[1], numbers[2], numbers[3], ofClass);
            cities.Add(city);
            if (!ids.Add(city.Id)) Report(place, $"{city.Id} is there twice");
            if (city.Id.AsSpan().ContainsAny(".:\"\\")) Report(place, $"{city.Id}: an id must not contain \".\" or \":\"");
            if (nations.All(nation => nation.Code != city.Nation)) Report(place, $"{city.Nation} isn't a nation");
            if (Math.Abs(city.Latitude) > 9000 || Math.Abs(city.Longitude) > 18000) Report(place, "latitude and longitude must be in hundredths of a degree");
            if (city.Thousands is < 1 or int.MaxValue || city.Effect is < 1 or > 12) Report(place, "there must be more than 0 inhabitants, and an effect from 1 to 12");
        }
    }

    /// <summary>The tables, each with its name and its JSON text.</summary>
    public IEnumerable<(string Name, string Json)> Tables()
    {
        var capitals = nations.Select(nation => nation.Capital).ToHashSet();
        // A lookup gives an empty sequence for a nation without great cities, so "countryCityMap"
        // gets "[]" instead of failing.
        var cityIds = cities.Where(city => city.Class == Great).ToLookup(city => city.Nation, city => $"\"{city.Id}\"");
        yield return ("citiesHash", Object(cities, city => city.Id, city =>
            $"{{\"la\":{city.Latitude},\"lo\":{city.Longitude},\"st\":{Stars(city, capitals)},\"st2\":{city.Class}," +
            $"\"co\":\"{city.Nation}\",\"na\":\"{city.Name}\",\"buf\":{city.Effect}}}"));
        yield return ("countriesArray", $"[{string.Join(',', nations.Select(nation => $"\"{nation.Code}\""))}]");
        yield return ("countriesHash", Object(nations, nation => nation.Code, nation => $"{{\"na\":\"{nation.Name}\"}}"));
        yield return ("countryCityMap", Object(nations, nation => nation.Code, nation => $"[{string.Join(',', cityIds[nation.Code])}]"));
        yield return ("countryCapitalMap", Object(nations, nation => nation.Code, nation => $"\"{nation.Capital}\""));
    }

    /// <summary>Compresses a table and encrypts it with the server's file key, which is how it is stored and sent.</summary>
    public static byte[] Encipher(string json, string fileKey)
    {
        using var packed = new MemoryStream();
        // The gzip stream must be closed before the bytes are taken, because only then is its end
        // written. ToArray still works on the closed MemoryStream.
        using (var gzip = new GZipStream(packed, CompressionLevel.SmallestSize)) gzip.Write(Encoding.UTF8.GetBytes(json));
        using var aes = Aes.Create();
        // Latin-1 makes one byte of each character, so the key must have 16, 24 or 32 characters,
        // or AES throws.
        aes.Key = Encoding.Latin1.GetBytes(fileKey);
        return aes.EncryptEcb(packed.ToArray(), PaddingMode.PKCS7);
    }

    /// <summary>
    /// A size equal to a limit counts: a capital with 1000 thousand inhabitants gets 1 + 2 + 1 = 4
    /// stars. With 8000 it would be 1 + 4 + 1 = 6, which is cut to 5.
    /// </summary>
    private static int Stars(City city, HashSet<string> capitals) =>
        city.Class == Town ? 1 : Math.Min(5, 1 + StarSizes.Count(size => city.Thousands >= size) + (capitals.Contains(city.Id) ? 1 : 0));

    /// <summary>
    /// Nothing is escaped here: this relies on Rows, which rejects quotes and backslashes. The
    /// value must already be JSON.
    /// </summary>
    private static string Object<T>(IEnumerable<T> rows, Func<T, string> key, Func<T, string> value) =>
        $"{{{string.Join(',', rows.Select(row => $"\"{key(row)}\":{value(row)}"))}}}";

    /// <summary>
    /// Skips the heading but counts it, so that places match the lines of the file. Lines of the
    /// wrong width, even empty ones, are reported and left out, but only as the caller enumerates
    /// the rows.
    /// </summary>
    private IEnumerable<(string Place, string[] Cells)> Rows(string file, IEnumerable<string> lines, int width)
    {
        var number = 0;
        foreach (var line in lines)
        {
            if (++number == 1) continue;
            var cells = line.Split('\t');
            if (cells.Length == width && !line.AsSpan().ContainsAny('"', '\\')) yield return ($"{file}({number})", cells);
            else Report($"{file}({number})", $"expected {width} cells between tabs, without quotes and backslashes");
        }
    }

    private void Report(string place, string problem) => Errors.Add($"{place}: error WORLD: {problem}");

    private sealed record City(string Id, string Nation, string Name, int Latitude, int Longitude, int Thousands, int Effect, int Class);

    private sealed record Nation(string Code, string Name, string Capital);
}
