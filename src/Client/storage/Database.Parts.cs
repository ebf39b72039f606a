using System.Collections.Concurrent;
using Quorvel.Engine;

namespace Quorvel.Client;

public partial class Database
{
    private const string Enciphered = "Lock", Readable = "SourceLock", Wanted = "Wanted";

    private SavedFiles files;

    /// <summary>The names of the files without their extension, in the order of the parts.</summary>
    private static readonly string[] FileNames =
    [
        "pi", "in", "un", "be", "sc", "br", "ca", "ta", "st", "ci", "il", "co", "mi", "ga",
        "bu", "cu", "ba", "it", "bf", "cv", "Str", "Com", "Civ", "Tas", "Uni", "Cam", "Scr", "Bui",
    ];

    /// <summary>
    /// The state of each part's two files. For the part "units", "unitsFilename" is the name of its enciphered file, "unitsLock" is true while a
    /// job writes that file, and "unitsLockWanted" makes the job look for changes again before it ends. "unitsSourcename", "unitsSourceLock" and
    /// "unitsSourceLockWanted" are the same for its readable copy.
    /// </summary>
    public ConcurrentDictionary<string, object> hashTable { get; } = new();

    public XSONObject playerInfo => db?["playerInfo"];
    public XSONObject interact => db?["interact"];
    public XSONObject units => db?["units"];
    public XSONObject bet => db?["bet"];
    public XSONObject scrolls => db?["scrolls"];
    public XSONObject brotherhood => db?["brotherhood"];
    public XSONObject campaigns => db?["campaigns"];
    public XSONObject tasks => db?["tasks"];
    public XSONObject strategies => db?["strategies"];
    public XSONObject citiesCache => db?["citiesCache"];
    public XSONObject intel => db?["intel"];
    public XSONObject compoundScrolls => db?["compoundScrolls"];
    public XSONObject missions => db?["missions"];
    public XSONObject gameSettings => db?["gameSettings"];
    public XSONObject buildings => db?["buildings"];
    public XSONObject councils => db?["councils"];
    public XSONObject battles => db?["battles"];
    public XSONObject items => db?["items"];
    public XSONObject buff => db?["buff"];
    public XSONObject civilizations => db?["civilizations"];
    public XSONObject Strategies => db?["Strategies"];
    public XSONObject CompoundScrolls => db?["CompoundScrolls"];
    public XSONObject Civilizations => db?["Civilizations"];
    public XSONObject Tasks => db?["Tasks"];
    public XSONObject Units => db?["Units"];
    public XSONObject Campaigns => db?["Campaigns"];
    public XSONObject Scrolls => db?["Scrolls"];
    public XSONObject Buildings => db?["Buildings"];

    /// <summary>True when no job is writing an enciphered file.</summary>
    public virtual bool isSecDBFullySync() => isIdle(Enciphered);

    /// <summary>True when no job is writing a readable copy.</summary>
    public virtual bool isDebugDBFullySync() => isIdle(Readable);

    private bool isIdle(string busy) => !DatabasePart.All.Any(part => hashTable[part.Name + busy] is true);

    private void initParts()
    {
        foreach (var (part, name) in DatabasePart.All.Zip(FileNames))
        {
            hashTable[part.Name + "Filename"] = name + ".bytes";
            hashTable[part.Name + "Sourcename"] = name + ".json";
            hashTable[part.Name + Enciphered] = false;
            hashTable[part.Name + Readable] = false;
        }
        SafeFile.CleanUp(i.persistentPath);
        files = new SavedFiles(i.persistentPath);
    }
}
