using System.Runtime.InteropServices;
using System.Security.Cryptography;
using Quorvel.Client;

namespace Quorvel.Server;

/// <summary>
/// The game's balance, the same for all players: what everything costs, how long it takes, and what it holds and unlocks. Most values are in the server's .txt
/// files, such as shop/packages.txt. The others are calculated by <see cref="GameTables"/> and <see cref="GameSettings"/>.
/// </summary>
public static class Tables
{
    private static readonly Lazy<BSONObject> listed = new(() => new BSONObject(Text("tables.json")));

    /// <summary>The names of the sections of each player's database that come from these tables.</summary>
    public static IEnumerable<string> Sections => GameTables.Sections.keys.Append("gameSettings");

    /// <summary>The table of the given section. Callers must never change it.</summary>
    public static BSONObject Of(string section) => section == "gameSettings" ? GameSettings.All : GameTables.Sections.Must(section);

    /// <summary>A checksum of all tables, which changes with any of their values.</summary>
    internal static string Sum()
    {
        using var sum = IncrementalHash.CreateHash(HashAlgorithmName.SHA256);
        foreach (var table in Sections.Select(Of).Append(BrotherhoodTables.All))
            using (var text = table.ToBuffer()) sum.AppendData(MemoryMarshal.AsBytes(text.Text));
        return Convert.ToBase64String(sum.GetHashAndReset());
    }

    /// <summary>A table from the files.</summary>
    public static BSONObject Listed(string name) => listed.Value.Must(name);

    /// <summary>Adds calculated values. If the table already has a value of that name from a file, it keeps that one.</summary>
    internal static BSONObject Fill(this BSONObject table, BSONObject curves)
    {
        foreach (var name in curves.keys)
            if (table[name] is { IsObject: true } rows) rows.Fill(curves.Must(name));
            else table.With((name, curves[name]));
        return table;
    }

    /// <summary>The text of a file that is packaged with the tables.</summary>
    internal static string Text(string file)
    {
        using var reader = new StreamReader(typeof(Tables).Assembly.GetManifestResourceStream(file)!);
        return reader.ReadToEnd();
    }
}
