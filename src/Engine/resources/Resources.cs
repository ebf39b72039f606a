using System.Collections.Concurrent;
using System.Reflection;

namespace Quorvel.Engine;

/// <summary>
/// Files packaged with the program, found by their path, either without the extension ("Lngs/lng") or with it ("Lngs/lng.json"). Sources
/// are registered when the program starts. If two of them have a file at the same path, the one registered last is used.
/// </summary>
public static class Resources
{
    private const string Prefix = "Resources/";

    private static readonly Lock Gate = new();
    private static volatile Dictionary<string, Func<byte[]>> files = [];
    private static volatile ConcurrentDictionary<string, Lazy<object>> readings = [];

    /// <summary>Adds every resource embedded in the assembly below "Resources/".</summary>
    public static void Register(Assembly assembly) => Add(
        from name in assembly.GetManifestResourceNames()
        where name.StartsWith(Prefix, StringComparison.Ordinal)
        select (name[Prefix.Length..], (Func<byte[]>)(() => ReadEmbedded(assembly, name))));

    /// <summary>Adds the files in the folder and its subfolders. Files that are created there later aren't found.</summary>
    public static void Register(string folder) => Add(
        from file in Directory.EnumerateFiles(folder, "*", SearchOption.AllDirectories)
        select (Path.GetRelativePath(folder, file).Replace('\\', '/'), (Func<byte[]>)(() => File.ReadAllBytes(file))));

    /// <summary>The resource as UTF-8 text without its byte-order mark, or null when there is none at this path.</summary>
    public static string? Text(string path)
    {
        if (Bytes(path) is not { } bytes) return null;
        using var reader = new StreamReader(new MemoryStream(bytes));
        return reader.ReadToEnd();
    }

    /// <summary>The resource's bytes, or null when there is none at this path.</summary>
    public static byte[]? Bytes(string path) => files.TryGetValue(path, out var read) ? read() : null;

    public static bool Has(string path) => files.ContainsKey(path);

    /// <summary>The paths, including extensions, of all resources in a folder ("Screens") and below it.</summary>
    public static IEnumerable<string> In(string folder) =>
        files.Keys.Where(path => path.StartsWith(folder + "/", StringComparison.Ordinal) && Path.HasExtension(path)).Order(StringComparer.Ordinal);

    /// <summary>
    /// For files that take a long time to read: reads them once and keeps the result. All callers that use the same name share it until more files
    /// are registered. Nobody may change the result.
    /// </summary>
    public static T Reading<T>(string name, Func<T> read) where T : class => (T)readings.GetOrAdd(name, _ => new Lazy<object>(read)).Value;

    private static void Add(IEnumerable<(string Path, Func<byte[]> Read)> source)
    {
        var added = source.OrderByDescending(file => file.Path, StringComparer.Ordinal).ToList();
        lock (Gate)
        {
            var all = new Dictionary<string, Func<byte[]>>(files);
            foreach (var (path, read) in added) all[Path.ChangeExtension(path, null)] = read;
            foreach (var (path, read) in added) all[path] = read;
            files = all;
            readings = [];
        }
    }

    private static byte[] ReadEmbedded(Assembly assembly, string name)
    {
        using var stream = assembly.GetManifestResourceStream(name)!;
        var bytes = new byte[stream.Length];
        stream.ReadExactly(bytes);
        return bytes;
    }
}
