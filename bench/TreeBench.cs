/*
 * Measures parsing, printing, copying and looking up for XSONObject, BSONObject and JsonNode.
 * SetUp generates one text and parses it into three trees, which the benchmarks share and only
 * read, so that each type works on the same data. PlayerDatabase also returns paths into that
 * text, and the look-up benchmarks follow them in the same order. The categories put the three
 * types next to each other in the results for each task.
 */
using System.Text;
using System.Text.Json.Nodes;
using BenchmarkDotNet.Attributes;
using BenchmarkDotNet.Configs;
using Quorvel.Client;

namespace Quorvel.Bench;

/// <summary>Compares the game's JSON trees with those of .NET, on a player database of 5 MB.</summary>
[MemoryDiagnoser, GroupBenchmarksBy(BenchmarkLogicalGroupRule.ByCategory), HideColumns("Error", "StdDev", "Gen0", "Gen1", "Gen2")]
public class TreeBench
{
    /// <summary>How many nodes are looked up by name in one run. Each path leads through three nodes.</summary>
    private const int LookUps = 1_000_000;

    private string text;
    private (string Part, string Id, string Field)[] paths;
    private XSONObject x;
    private BSONObject b;
    private JsonNode json;

    [GlobalSetup]
    public void SetUp()
    {
        (text, paths) = PlayerDatabase(5_000_000, "units", "buildings", "items", "scrolls", "citiesCache", "battles", "missions", "intel");
        (x, b, json) = (new XSONObject(text), new BSONObject(text), JsonNode.Parse(text));
        Touch(json);
    }

    /// <summary>Reads all nodes, so that there is a whole tree to copy: a JsonNode makes its children only when they are first read.</summary>
    private static void Touch(JsonNode node)
    {
        // Listing the children is what creates them. Plain values and nulls match neither case and
        // end the recursion.
        if (node is JsonObject fields) foreach (var (_, field) in fields) Touch(field);
        else if (node is JsonArray elements) foreach (var element in elements) Touch(element);
    }

    /// <summary>Makes a database with the given parts and about the given length. Also returns a shuffled list with a path to one field of each record.</summary>
    public static (string Text, (string, string, string)[] Paths) PlayerDatabase(int length, params string[] parts)
    {
        string[] fields = ["level", "quantity", "health", "atk", "atkSpeed", "armor", "morale", "finishTime"];
        // The fixed seed gives each type and each run the same data. Adding, removing or
        // reordering calls to random changes the text and the paths after that point.
        var random = new Random(1);
        var paths = new List<(string, string, string)>();
        var text = new StringBuilder("{");
        foreach (var part in parts)
        {
            // The opening brace is one character long, so only the first part goes without a
            // comma.
            text.Append(text.Length > 1 ? "," : "").Append('"').Append(part).Append("\":{");
            // Each part gets an equal share of the length: 5,000,000 characters in 8 parts make
            // 625,000 each. The length is checked before each record, so a part runs over by up to
            // one record and the whole text is slightly longer than asked.
            for (var (start, id) = (text.Length, 0); text.Length - start < length / parts.Length; id++)
            {
                text.Append(id > 0 ? "," : "").Append($"\"{part}{id}\":{{\"name\":\"{part} of {random.Next(100_000)}\",\"nation\":\"CN\",\"open\":true,\"troops\":[");
                text.AppendJoin(',', Enumerable.Range(0, 6).Select(_ => random.Next(10_000))).Append(']');
                // A finishTime is too large for 32 bits, so the trees must also handle 64-bit
                // numbers.
                foreach (var field in fields) text.Append($",\"{field}\":{(field == "finishTime" ? 1_790_000_000_000 + random.Next() : random.Next(100_000))}");
                text.Append('}');
                // The three names lead from the root to one number, for example "units", "units0"
                // and "level".
                paths.Add((part, part + id, fields[random.Next(fields.Length)]));
            }
            text.Append('}');
        }
        var order = paths.ToArray();
        // In the order of creation, neighboring look-ups would touch neighboring records.
        // Shuffling spreads them over the whole tree.
        random.Shuffle(order);
        return (text.Append('}').ToString(), order);
    }

    [Benchmark, BenchmarkCategory("parse")] public object Parse_XSONObject() => new XSONObject(text);
    [Benchmark, BenchmarkCategory("parse")] public object Parse_BSONObject() => new BSONObject(text);
    /// <summary>
    /// Touch isn't called here, so this time leaves out the children that a JsonNode makes later.
    /// </summary>
    [Benchmark, BenchmarkCategory("parse")] public object Parse_JsonNode() => JsonNode.Parse(text);

    [Benchmark, BenchmarkCategory("print")] public string Print_XSONObject() => x.ToString();
    [Benchmark, BenchmarkCategory("print")] public string Print_BSONObject() => b.ToString();
    [Benchmark, BenchmarkCategory("print")] public string Print_JsonNode() => json.ToJsonString();

    [Benchmark, BenchmarkCategory("copy")] public object Copy_XSONObject() => x.deepClone();
    [Benchmark, BenchmarkCategory("copy")] public object Copy_BSONObject() => b.deepClone();
    [Benchmark, BenchmarkCategory("copy")] public object Copy_JsonNode() => json.DeepClone();

    [Benchmark, BenchmarkCategory("look up")]
    public long LookUp_XSONObject()
    {
        long sum = 0;
        // The counter advances by the three nodes that a path visits, which gives 333,334 paths
        // for a million look-ups. The remainder wraps around when the list is shorter than that.
        // The sum is returned so that the reads can't be optimized away.
        for (var i = 0; i < LookUps; i += 3)
        {
            var (part, id, field) = paths[i % paths.Length];
            sum += x[part][id][field].GetNumber();
        }
        return sum;
    }

    [Benchmark, BenchmarkCategory("look up")]
    public long LookUp_BSONObject()
    {
        long sum = 0;
        for (var i = 0; i < LookUps; i += 3)
        {
            var (part, id, field) = paths[i % paths.Length];
            sum += b[part][id][field].n;
        }
        return sum;
    }

    [Benchmark, BenchmarkCategory("look up")]
    public long LookUp_JsonNode()
    {
        long sum = 0;
        for (var i = 0; i < LookUps; i += 3)
        {
            var (part, id, field) = paths[i % paths.Length];
            // The numbers are read as long, since finishTime doesn't fit into an int.
            sum += json[part][id][field].GetValue<long>();
        }
        return sum;
    }
}
