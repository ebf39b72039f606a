/*
 * Downloads an update and hands it to the phone's installer, with Phone and Web in place of the
 * device and the network. Web answers with the host's name as the file's content, and Phone
 * accepts only a file that reads "ours", so the address alone decides how a download ends. Fetch
 * runs the download step by step to its end; apkUpgrade is called only for the path that it
 * chooses.
 */
using System.Diagnostics;
using System.Net;
using Quorvel.Client;
using Quorvel.Engine;

namespace Quorvel.Tests;

[Collection(ClientTrees.Name)]
public sealed class UpgradeManagerTests : IDisposable
{
    private readonly TestClient client = new();
    private readonly Phone phone = new();
    private readonly UpgradeManager upgrade;

    public UpgradeManagerTests()
    {
        upgrade = new UpgradeManager { installer = phone, web = new HttpClient(new Web()) };
        new SceneObject(client.Stage, "item", client.Find("startUI")).Add(upgrade);
    }

    public void Dispose()
    {
        upgrade.web.Dispose();
        client.Dispose();
    }

    private sealed class Phone : IPackageInstaller
    {
        public readonly List<string> Installed = [];
        public int Level { get; set; } = 24;
        public bool IsOurs(string file) => File.ReadAllText(file) == "ours";
        public bool Broken { get; set; }
        /// <summary>
        /// The exception is thrown before Add runs, so a broken installer leaves nothing in the
        /// list.
        /// </summary>
        public void InstallProvided(string file) => Installed.Add(Broken ? throw new InvalidOperationException("no installer") : "provided " + file);
        public void InstallPlain(string file) => Installed.Add("plain " + file);
    }

    private sealed class Web : HttpMessageHandler
    {
        protected override Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken cancellationToken) =>
            Task.FromResult(new HttpResponseMessage(request.RequestUri.Host == "none" ? HttpStatusCode.NotFound : HttpStatusCode.OK) { Content = new StringContent(request.RequestUri.Host) });
    }

    /// <summary>Downloads the file, and waits in real time until the download has ended.</summary>
    private void Fetch(string host)
    {
        // DownloadFile hands back a routine that goes on only when MoveNext is called. The path is
        // stored in activeApkPath as well, where the tests look for it.
        var routine = upgrade.DownloadFile($"https://{host}/", upgrade.activeApkPath = Path.Combine(client.Platform.DataFolder, Guid.NewGuid() + ".apk"));
        for (var since = Stopwatch.StartNew(); routine.MoveNext(); Thread.Sleep(1)) Assert.True(since.Elapsed < Device.Patience);
    }

    /// <summary>
    /// 23 and 24 are the two sides of the limit: from 24 on, the file is provided.
    /// </summary>
    [Theory]
    [InlineData(23, "plain")]
    [InlineData(24, "provided")]
    public void The_phones_API_level_decides_how_the_installer_gets_the_file(int level, string way)
    {
        phone.Level = level;
        Fetch("ours");
        Assert.Equal([$"{way} {upgrade.activeApkPath}"], phone.Installed);
    }

    [Theory]
    [InlineData("none")]
    [InlineData("theirs")]
    public void A_download_that_fails_or_comes_from_somebody_else_leaves_no_file(string host)
    {
        Fetch(host);
        // The host "none" yields a 404 and "theirs" a file that isn't ours. Neither may reach the
        // installer or stay on the disk.
        Assert.Equal((0, false), (phone.Installed.Count, File.Exists(upgrade.activeApkPath)));
    }

    [Fact]
    public void Each_download_has_its_own_file()
    {
        upgrade.apkUpgrade("https://ours/");
        var first = upgrade.activeApkPath;
        upgrade.apkUpgrade("https://ours/");
        Assert.NotEqual(first, upgrade.activeApkPath);
        // The name is a GUID in lower case, after either kind of path separator.
        Assert.Matches("[/\\\\][0-9a-f]{8}(-[0-9a-f]{4}){3}-[0-9a-f]{12}\\.apk$", first);
    }

    [Fact]
    public void An_installer_that_doesnt_start_causes_no_exception()
    {
        // Level 24 is the default, so installAPK takes the way through InstallProvided, which now
        // throws. The caller must get false instead.
        phone.Broken = true;
        Assert.False(upgrade.installAPK("file"));
    }
}
