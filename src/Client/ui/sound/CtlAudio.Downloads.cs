using System.Collections;
using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>
/// Loads the music that is listed in the server's settings. If a piece is neither in the account's folder nor in the program, the server is asked for it.
/// </summary>
public partial class CtlAudio
{
    /// <summary>Which pieces have been loaded or requested. A key is the name of a piece, followed by "Loaded" or "Requested".</summary>
    public Dictionary<string, bool> hashTable = [];

    public bool fileChecking;

    public virtual IEnumerator checkMusicList()
    {
        if (fileChecking) yield break;
        fileChecking = true;
        var names = i.d.db["gameSettings"]?["musicList"];
        for (var at = 0; at < (names?.Count ?? 0); at++)
        {
            var name = names[at].str;
            // A name from the server must not lead out of the account's folder.
            if (!name.All(letter => char.IsAsciiLetterOrDigit(letter) || letter is '-' or '_')) continue;
            if (hashTable.GetValueOrDefault(name + "Loaded")) continue;

            var file = Path.Combine(i.persistentPath, name + "mp3.bytes");
            var stored = File.Exists(file);
            var clip = stored ? Stage.Sound.Clip(name, File.ReadAllBytes(file)) : Resources.Has(Folder + name) ? Stage.Sound.Clip(Folder + name) : null;
            while (clip is { Ready: false, Failed: false }) yield return null;
            if (clip is { Ready: true })
            {
                if (!musicClips.Contains(clip)) musicClips.Add(clip);
                hashTable[name + "Loaded"] = true;
                xDebug.Log("音乐文件 " + name + " 载入");
            }
            else if (stored) xDebug.LogError("音乐文件 " + name + "  " + file + " 载入失败");
            else if (hashTable.TryAdd(name + "Requested", true))
            {
                xDebug.LogError("音乐文件 " + name + " 不存在 发出载入请求");
                i.r.getFile(Row.Of(("fileName", name + "mp3")));
            }
        }
        fileChecking = false;
    }
}
