/*
 * Turns motion files into Motion records, keyed by name. Packaged goes through the packaged files
 * and hands each text to Read, which builds a record from each Motion element under the root and
 * checks it before adding it. A bad or repeated motion ends the whole load with a FormatException,
 * so callers get a complete dictionary or none.
 */
using System.Globalization;
using System.Numerics;
using System.Xml;
using System.Xml.Linq;

namespace Quorvel.Engine;

/// <summary>Reads named motions from a file of lines like <c>&lt;Motion name="Pressed" length="0.2"&gt;&lt;Key at="0.1" scale="0.95 0.9" /&gt;&lt;/Motion&gt;</c>.</summary>
public static class Motions
{
    /// <summary>All motions from the packaged files in "Motions/".</summary>
    public static Dictionary<string, Motion> Packaged()
    {
        var all = new Dictionary<string, Motion>();
        // Names share one dictionary across files, so a repeated name throws here instead of
        // silently replacing the earlier motion.
        foreach (var file in Resources.In("Motions"))
            foreach (var (name, motion) in Read(file, Resources.Text(file)!))
                if (!all.TryAdd(name, motion)) throw new FormatException($"{file}: the motion \"{name}\" is already in another file");
        return all;
    }

    public static Dictionary<string, Motion> Read(string file, string xml)
    {
        var motions = new Dictionary<string, Motion>();
        foreach (var element in XDocument.Parse(xml, LoadOptions.SetLineInfo).Root!.Elements("Motion"))
        {
            var motion = Read(element);
            var line = ((IXmlLineInfo)element).LineNumber;
            // Motion.Sample needs at least one key to return, and Animator divides by the length
            // and takes the remainder by it, so neither may be zero.
            if (motion.Length <= 0 || motion.Keys.Count == 0) throw new FormatException($"{file}:{line}: the motion \"{motion.Name}\" has no length or no keys");
            if (!motions.TryAdd(motion.Name, motion)) throw new FormatException($"{file}:{line}: the motion \"{motion.Name}\" is defined twice");
        }
        return motions;
    }

    /// <summary>
    /// Absent attributes get values that leave the object as it is at rest. Keys may stand in any
    /// order in the file, but Sample relies on them being sorted by time.
    /// </summary>
    private static Motion Read(XElement element) => new(
        (string?)element.Attribute("name") ?? "",
        (float?)element.Attribute("length") ?? 0,
        (bool?)element.Attribute("loop") ?? false,
        [.. element.Elements("Key").Select(key => new MotionKey(
            (float?)key.Attribute("at") ?? 0,
            Pair(key, "scale", 1),
            Pair(key, "shift", 0),
            (float?)key.Attribute("turn") ?? 0,
            (float?)key.Attribute("alpha") ?? 1)).OrderBy(key => key.At)]);

    private static Vector2 Pair(XElement key, string name, float otherwise)
    {
        // A single number counts for both axes: "0.9" gives (0.9, 0.9), while "0.95 0.9" sets them
        // separately.
        if ((string?)key.Attribute(name) is not { } text) return new Vector2(otherwise);
        var parts = text.Split(' ', StringSplitOptions.RemoveEmptyEntries);
        var first = float.Parse(parts[0], CultureInfo.InvariantCulture);
        return new Vector2(first, parts.Length > 1 ? float.Parse(parts[1], CultureInfo.InvariantCulture) : first);
    }
}
