using System.Text.Json;

namespace Quorvel.Engine;

/// <summary>
/// Texts and whole numbers that are kept between runs of the program, all in one file. A change takes effect at once and is written to
/// the disk in the background. Until a folder is opened, nothing is stored.
/// </summary>
public static class Preferences
{
    private static readonly Lock Gate = new();
    private static readonly Lock Writing = new();
    private static Dictionary<string, object> values = [];
    private static string? path;
    private static bool changed, saveWaits;

    static Preferences() => AppDomain.CurrentDomain.ProcessExit += (_, _) => Save();

    /// <summary>
    /// Replaces the current preferences with those in the folder. If the file there is damaged, it is renamed, and a new one is begun. If it is only
    /// locked (see <see cref="SafeFile.IsLocked"/>), this throws an exception: a new file would replace it.
    /// </summary>
    public static void Open(string folder)
    {
        Save();
        Directory.CreateDirectory(folder);
        var file = Path.Combine(folder, "preferences.json");
        var read = File.Exists(file) ? Read(file) : [];
        lock (Gate) (path, values) = (file, read);
    }

    public static bool Has(string key)
    {
        lock (Gate) return values.ContainsKey(key);
    }

    public static string GetText(string key, string fallback = "")
    {
        lock (Gate) return values.GetValueOrDefault(key) as string ?? fallback;
    }

    public static long GetNumber(string key, long fallback = 0)
    {
        lock (Gate) return values.GetValueOrDefault(key) as long? ?? fallback;
    }

    public static void Set(string key, string text) => Change(() => values[key] = text);

    public static void Set(string key, long number) => Change(() => values[key] = number);

    public static void Remove(string key) => Change(() => values.Remove(key));

    /// <summary>Waits until every change made so far is on the disk.</summary>
    public static void Save()
    {
        lock (Writing)
        {
            string file;
            byte[] content;
            lock (Gate)
            {
                saveWaits = false;
                if (!changed || path is null) return;
                changed = false;
                file = path;
                content = JsonSerializer.SerializeToUtf8Bytes(values);
            }
            try
            {
                SafeFile.Write(file, content);
            }
            catch (Exception failure) when (failure is IOException or UnauthorizedAccessException)
            {
                lock (Gate) changed = true;
                Log.Error("The preferences can't be stored", failure);
            }
        }
    }

    private static void Change(Action change)
    {
        lock (Gate)
        {
            change();
            if (path is null) return;
            changed = true;
            if (saveWaits) return;
            saveWaits = true;
        }
        Task.Run(Save);
    }

    private static Dictionary<string, object> Read(string file)
    {
        try
        {
            using var document = JsonDocument.Parse(SafeFile.Read(file));
            var read = new Dictionary<string, object>();
            foreach (var entry in document.RootElement.EnumerateObject())
            {
                if (entry.Value.ValueKind == JsonValueKind.String) read[entry.Name] = entry.Value.GetString()!;
                else if (entry.Value.TryGetInt64(out var number)) read[entry.Name] = number;
            }
            return read;
        }
        catch (Exception damage) when (!SafeFile.IsLocked(damage))
        {
            Log.Error("The preferences can't be read and start afresh", damage);
            SetAside(file);
            return [];
        }
    }

    private static void SetAside(string file)
    {
        try
        {
            File.Move(file, file + ".damaged", overwrite: true);
        }
        catch (Exception failure) when (failure is IOException or UnauthorizedAccessException)
        {
            Log.Error("The damaged preferences can't be kept", failure);
        }
    }
}
