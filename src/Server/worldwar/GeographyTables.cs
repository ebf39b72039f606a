using System.Text;
using Quorvel.Client;

namespace Quorvel.Server;

/// <summary>The five tables of the world's cities and nations: as trees for the server, and as encrypted files for the clients.</summary>
public sealed class GeographyTables
{
    public static readonly string[] Names = ["citiesHash", "countriesArray", "countriesHash", "countryCityMap", "countryCapitalMap"];

    private readonly Dictionary<string, byte[]> files = [];
    private static readonly Lazy<BSONObject> cities = new(() => Tree("citiesHash"));
    private static readonly Lazy<BSONObject> capitals = new(() => Tree("countryCapitalMap"));

    /// <summary>
    /// With the packaged key, the tables are the same files that clients already have. With any other key, the files differ, and every client fetches them once.
    /// </summary>
    public GeographyTables(string fileKey)
    {
        FileKey = fileKey;
        foreach (var name in Names)
        {
            var packaged = FileIO.readBinaryFromSources(name);
            files[name] = fileKey == PackagedKey ? packaged : Cipher.Encrypt(Decipher(packaged), Encoding.Latin1.GetBytes(fileKey));
        }
    }

    /// <summary>The key of the tables that are packaged with the program. The server uses it unless its settings contain a different one.</summary>
    public static string PackagedKey { get; } = ReadPackagedKey();

    public string FileKey { get; }

    /// <summary>The table as clients store it; null if no table has this name.</summary>
    public byte[]? File(string name) => files.GetValueOrDefault(name);

    /// <summary>The checksum that a client's file must have.</summary>
    public string Sum(string name) => FileIO.getMD5(files[name]);

    public static IReadOnlyList<string> Nations => capitals.Value.keys;

    /// <summary>All cities by id, with place ("la", "lo"), nation ("co") and stars ("st").</summary>
    public static BSONObject Cities => cities.Value;

    /// <summary>The nation's capital with its place ("la", "lo"), or null for an unknown nation.</summary>
    public static BSONObject? Capital(string nation) => CapitalId(nation) is { } city ? cities.Value[city] : null;

    public static string? CapitalId(string nation) => capitals.Value[nation]?.str;

    public static BSONObject Tree(string name) =>
        new(Encoding.UTF8.GetString(FileIO.decompress(Decipher(FileIO.readBinaryFromSources(name)))));

    private static byte[] Decipher(byte[] packaged) => Cipher.Decrypt(packaged, Encoding.Latin1.GetBytes(PackagedKey));

    private static string ReadPackagedKey()
    {
        using var reader = new StreamReader(typeof(GeographyTables).Assembly.GetManifestResourceStream("fileKey")!);
        return reader.ReadToEnd().Trim();
    }
}
