using System.Collections;
using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>
/// Updates the game on phones: downloads a new version, and has it installed if it is from the game's makers.
/// On computers, the player downloads the new version with his browser instead.
/// </summary>
public class UpgradeManager : GameBehaviour
{
    /// <summary>Up to this API level, a phone's installer is given the path of the file. Above it, the installer needs a file provider.</summary>
    private const int LastPlainLevel = 23;

    public SceneObject processBar;
    public Slider processSlider;

    /// <summary>The file of the newest download.</summary>
    public string activeApkPath;

    public IPackageInstaller installer;

    public HttpClient web { get => field ??= new HttpClient(); set; }

    public override void OnEnabled() => processSlider = processBar?.Get<Slider>();

    public virtual void apkUpgrade(string url)
    {
        activeApkPath = Path.Combine(Stage.Platform.DataFolder, Guid.NewGuid() + ".apk");
        Run(DownloadFile(url, activeApkPath));
    }

    /// <summary>Downloads the file and has it installed. If the download fails, nothing is written, and the player may try again.</summary>
    public virtual IEnumerator DownloadFile(string url, string downLoadPathName)
    {
        var progress = 0f;
        var download = fetch(url, part => Volatile.Write(ref progress, part));
        while (!download.IsCompleted)
        {
            processSlider?.Value = Volatile.Read(ref progress);
            xDebug.Log("download " + progress);
            yield return null;
        }
        if (download.IsCompletedSuccessfully) downloadFinished(download.Result, downLoadPathName);
        else xDebug.LogError("download failed " + download.Exception?.GetBaseException().Message);
    }

    public virtual void downloadFinished(byte[] apkBytes, string pathName)
    {
        FileIO.writeBinaryToFile(apkBytes, pathName);
        if (!installer.IsOurs(pathName))
        {
            File.Delete(pathName);
            xDebug.LogError("Error Install APK: the package isn't this program's");
            return;
        }
        var level = getSDKInt();
        xDebug.Log("SDK level " + level);
        if (level > LastPlainLevel) installAPK(pathName);
        else installAPKPre24(pathName);
    }

    public virtual int getSDKInt() => installer.Level;

    /// <summary>Returns false if the installer didn't start.</summary>
    public virtual bool installAPK(string apkPath) => install(installer.InstallProvided, apkPath);

    public virtual bool installAPKPre24(string apkPath) => install(installer.InstallPlain, apkPath);

    private static bool install(Action<string> start, string file)
    {
        try
        {
            start(file);
            xDebug.Log("Install New Apk Ok");
            return true;
        }
        catch (Exception exception)
        {
            xDebug.LogError($"Error Install APK:{exception.Message} -- {exception.StackTrace}");
            return false;
        }
    }

    private async Task<byte[]> fetch(string url, Action<float> tell)
    {
        using var reply = await web.GetAsync(new Uri(url), HttpCompletionOption.ResponseHeadersRead).ConfigureAwait(false);
        reply.EnsureSuccessStatusCode();
        var length = reply.Content.Headers.ContentLength ?? 0;
        var stream = await reply.Content.ReadAsStreamAsync().ConfigureAwait(false);
        await using var source = stream.ConfigureAwait(false);
        using var content = new MemoryStream();
        var part = new byte[1 << 16];
        for (int read; (read = await stream.ReadAsync(part).ConfigureAwait(false)) > 0;)
        {
            content.Write(part, 0, read);
            if (length > 0) tell((float)content.Length / length);
        }
        return content.ToArray();
    }
}
