using System.Security.Cryptography;
using System.Text;
using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>
/// Replaces several files of a folder in one step. Their new contents are written into a folder next to them. Then a
/// new list of all files' checksums replaces the old one: from that moment on, the new contents are valid. Last, the new
/// files are moved to their places. If the program ends during this last step, its next start completes it.
/// </summary>
public sealed class SavedFiles
{
    private const string ListName = "checksums";

    private readonly string folder, waiting, list;
    private readonly Dictionary<string, string> sums;

    public SavedFiles(string folder)
    {
        (this.folder, waiting) = (folder, Path.Combine(folder, "save"));
        list = Path.Combine(waiting, ListName);
        sums = File.Exists(list) ? read() : [];
        finish();
    }

    /// <summary>
    /// The file's text; empty when it is missing or isn't what was stored. A file that isn't on the list is accepted and added to it. Throws an
    /// exception if the file is locked (see <see cref="SafeFile.IsLocked"/>).
    /// </summary>
    public string Read(string name)
    {
        byte[] content;
        try
        {
            content = SafeFile.Read(Path.Combine(folder, name));
        }
        catch (IOException failure) when (!SafeFile.IsLocked(failure))
        {
            return "";
        }
        var sum = SumOf(content);
        lock (sums)
            if (!sums.TryAdd(name, sum) && sums[name] != sum)
            {
                Log.Error("A stored file was damaged: " + name);
                return "";
            }
        return Encoding.UTF8.GetString(content);
    }

    /// <summary>Replaces either all of the files or none. A file that already has its new content isn't written again.</summary>
    public void Replace(IEnumerable<(string Name, ArraySegment<byte> Content)> files)
    {
        lock (sums)
        {
            // If a disk is pulled out, its folder may still be there, but empty. Whatever was written there would be lost when the disk is back.
            if (sums.Count > 0 && !File.Exists(list) && !sums.Keys.Any(name => File.Exists(Path.Combine(folder, name))))
                throw new DirectoryNotFoundException("All files have vanished from " + folder);
            finish();
            var changed = new Dictionary<string, string>();
            foreach (var (name, content) in files)
            {
                var sum = SumOf(content);
                if (sums.GetValueOrDefault(name) == sum && SumOf(Path.Combine(folder, name)) == sum) continue;
                Directory.CreateDirectory(waiting);
                SafeFile.Write(Path.Combine(waiting, name), content);
                changed[name] = sum;
            }
            if (changed.Count == 0) return;

            var next = new SortedDictionary<string, string>(sums, StringComparer.Ordinal);
            foreach (var (name, sum) in changed) next[name] = sum;
            SafeFile.Write(list, Encoding.UTF8.GetBytes(string.Concat(next.Select(file => $"{file.Value}  {file.Key}\n"))));
            foreach (var (name, sum) in changed) sums[name] = sum;
            foreach (var name in changed.Keys) SafeFile.Replace(Path.Combine(waiting, name), Path.Combine(folder, name));
        }
    }

    /// <summary>Moves the new files that are on the list to their places, and removes those of a save that was never completed.</summary>
    private void finish()
    {
        if (!Directory.Exists(waiting)) return;
        foreach (var file in Directory.GetFiles(waiting))
            if (Path.GetFileName(file) is var name and not ListName)
                if (sums.TryGetValue(name, out var sum) && SumOf(file) == sum) SafeFile.Replace(file, Path.Combine(folder, name));
                else SafeFile.Patiently(() => File.Delete(file));
    }

    /// <summary>Reads the list. Each line is a checksum, two spaces and a file's name, so the program "sha256sum" can check it, too.</summary>
    private Dictionary<string, string> read() => SafeFile.Patiently(() => File.ReadAllLines(list)).Select(line => line.Split("  ")).Where(parts => parts.Length == 2)
        .DistinctBy(parts => parts[1]).ToDictionary(parts => parts[1], parts => parts[0]);

    private static string SumOf(ReadOnlySpan<byte> content) => Convert.ToHexStringLower(SHA256.HashData(content));

    private static string SumOf(string path)
    {
        if (!File.Exists(path)) return null;
        using var file = SafeFile.Patiently(() => File.OpenRead(path));
        return Convert.ToHexStringLower(SHA256.HashData(file));
    }
}
