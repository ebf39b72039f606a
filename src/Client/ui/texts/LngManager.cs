using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>The game's texts by key, in the player's language and also in English.</summary>
public class LngManager
{
    private const string English = "EN";

    private readonly Lock gate = new();

    private RightToLeftLines lines;

    public UIEngine u;
    public DataEngine i;

    /// <summary>Whether Arabic texts keep their vowel marks.</summary>
    public bool tashkeel = true;

    /// <summary>Whether Arabic texts show Eastern Arabic digits.</summary>
    public bool hinduNumbers;

    public Dictionary<string, string> mgr = [];

    /// <summary>The English texts by key. Null while the game speaks English.</summary>
    public Dictionary<string, string> enMgr;

    public string lngName;

    /// <summary>Grows with every change of the texts, so that screens write their texts again. The change may come from any thread.</summary>
    public volatile int version;

    /// <summary>Whether the folder had newer texts from the server when the tables were last built.</summary>
    private bool updated;

    public virtual void init(string lngName, DataEngine i)
    {
        this.i = i;
        u = i?.u;
        changeLngName(lngName);
    }

    public virtual void changeLngName(string lngName)
    {
        lock (gate)
        {
            (this.lngName, lines) = (lngName, null);
            try
            {
                Build();
            }
            catch (Exception)
            {
                // The game goes on with what was read so far.
            }
            version++;
        }
    }

    /// <summary>Call this after switching to another account's folder. It takes over the texts that the server has sent to that account.</summary>
    public virtual void changeFolder()
    {
        if (updated || Names.Languages.Any(hasUpdate)) changeLngName(lngName);
    }

    /// <summary>
    /// Sets the version of a language's texts to 0 if newer texts have reached another device but not this one. The server then sends them here, too.
    /// </summary>
    public virtual void forgetMissing(XSONObject versions)
    {
        foreach (var language in Names.Languages)
            if (versions?[language + "Version"] is { } version && !hasUpdate(language)) version.SetNumber(0);
    }

    /// <summary>Takes over the server's newer texts of a language and keeps them for the next start.</summary>
    public virtual void updateLngData(string lngName, XSONObject data)
    {
        if (!Names.Languages.Contains(lngName)) return;
        try
        {
            lock (gate)
            {
                if (lngName == this.lngName)
                {
                    Overlay(mgr, data);
                    lines = null;
                    version++;
                    xDebug.Log(" 本国语言 更新完成 " + lngName);
                }
                else if (lngName == English && this.lngName is not ("CN" or "TW"))
                {
                    Overlay(enMgr, data);
                    xDebug.Log(" 参考语言 英文已经更新完成");
                }
            }

            FileIO.writeStringToFile(data.ToString(), UpdateFile(lngName));
        }
        catch (Exception)
        {
            // The next update contains these texts again.
        }
    }

    /// <summary>
    /// The text in the player's language. Arabic text is ready for drawing (see <see cref="ArabicShaper"/>). An unknown key gives an empty text
    /// and a line in the log.
    /// </summary>
    public virtual string getText(string key)
    {
        var text = Find(mgr, key);
        return isArabic ? ArabicShaper.Shape(text, tashkeel, hinduNumbers) : text;
    }

    /// <summary>The <see cref="Fonts.Region"/> for the game's language.</summary>
    public string region => lngName switch { "JP" => "jp", "TW" => "tc", _ => null };

    public virtual bool isArabic => lngName is "AR" or "ar";

    /// <summary>
    /// Gives a screen's text the punctuation of the player's language and, in Arabic, puts its characters in the order in which they are drawn, from left to
    /// right. A text that a player typed stays as it is.
    /// </summary>
    public virtual string arrange(string shown, bool typed)
    {
        if (typed) return RightToLeftLines.JoinTyped(shown);
        var written = Punctuation.Write(shown, lngName);
        // Putting the line in order may move a blank from its middle to one of its ends, where it would keep the text away from the edge.
        return isArabic ? (lines ?? readLines()).Arrange(written).Trim(' ') : written;
    }

    /// <summary>The text that has the name of a sprite as its key; empty if there is none.</summary>
    public virtual string nameOf(string sprite)
    {
        lock (gate)
        {
            if (!mgr.ContainsKey(sprite)) return "";
        }
        return getText(sprite);
    }

    /// <summary>
    /// The English text that is shown along with the one in the player's language; empty when the player's language is English.
    /// </summary>
    public virtual string getENText(string key) => Find(enMgr, key);

    /// <summary>Takes the lock because newer texts may be arriving on another thread.</summary>
    private RightToLeftLines readLines()
    {
        lock (gate) return lines ??= new RightToLeftLines([.. mgr.Values.Select(text => ArabicShaper.Shape(text, tashkeel, hinduNumbers))]);
    }

    private static string UpdateFile(string language) => language + ".bytes";

    private static bool hasUpdate(string language) => FileIO.persistentPath is { } folder && File.Exists(Path.Combine(folder, UpdateFile(language)));

    private static void Overlay(Dictionary<string, string> texts, XSONObject data)
    {
        for (var at = 0; at < data.Count; at++)
            if (data[at].IsString) texts[data.keys[at]] = data[at].str;
    }

    private string Find(Dictionary<string, string> texts, string key)
    {
        lock (gate)
        {
            if (texts != null && key != null && texts.TryGetValue(key, out var text)) return text;
        }

        xDebug.LogError("多国 key 不存在 " + key);
        return "";
    }

    private void Build()
    {
        updated = Names.Languages.Any(hasUpdate);
        mgr = Texts(lngName);
        enMgr = lngName == English ? null : Texts(English);
        xDebug.Log($"总计载入 {Names.Languages.SelectMany(language => Texts(language).Keys).Distinct().Count()} 个多国key");
    }

    /// <summary>The packaged texts. Newer ones that the server has sent replace them.</summary>
    private static Dictionary<string, string> Texts(string language)
    {
        var texts = new Dictionary<string, string>(Resources.Reading("Lngs/lng " + language, () => Packaged(language)));
        if (!hasUpdate(language)) return texts;
        var update = new BSONObject(FileIO.readFromFile(UpdateFile(language)));
        for (var at = 0; at < update.Count; at++)
            if (update[at].IsString) texts[update.keys[at]] = Unescaped(update[at].str);
        return texts;
    }

    private static Dictionary<string, string> Packaged(string language)
    {
        var (texts, master) = (new Dictionary<string, string>(), new BSONObject(FileIO.readFromSources("Lngs/lng")));
        for (var at = 0; at < master.Count; at++)
            if (master[at].GetField(language) is { IsString: true } text) texts[master.keys[at]] = Unescaped(text.str);
        return texts;
    }

    private static string Unescaped(string text) => text.Replace("\\n", "\n");
}
