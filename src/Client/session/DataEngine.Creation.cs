using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>How the game state is created: the device's settings, the account whose files it uses, and its services.</summary>
public partial class DataEngine
{
    /// <summary>The start screen's usual choices, and the list of this device's accounts that it can show instead.</summary>
    [Scene("startUI/initUI")] public SceneObject startInitUI;
    [Scene("startUI/accountsUI")] public SceneObject startAccountsUI;
    [Scene("startUI/accountsList")] public List<CtlAccountChoose> accountsItemList;

    public override void OnCreated()
    {
        Stage.Gate = Database.gate;
        Stage.Sound.Muted = Stage.Sound.Paused = Preferences.GetNumber("Mute") == 1;
        xDebug.Log(Stage.Sound.Muted ? "关闭音量 设置为0" : "打开音量 设置为1");
        tsCacheVersion = (int)Preferences.GetNumber("tsCacheVersion");
        nearbyCacheVersion = (int)Preferences.GetNumber("nearbyCacheVersion");
        majorCacheVersion = (int)Preferences.GetNumber("majorCacheVersion");
        xDebug.Log($"tsCacheVersion {tsCacheVersion} nearbyCacheVersion {nearbyCacheVersion} majorCacheVersion {majorCacheVersion}");
        Stage.Platform.FrameRate = allowMaxFPS ? 0 : 30;
        if (Preferences.GetNumber(CtlGuideUI.QualityLevel, -1) is >= 0 and var quality) Stage.Platform.Quality = (int)quality;
        (xDebug.allowLog, xDebug.allowRLog) = (allowLog, allowRLog);
        xDebug.Log("QualityLevel " + Stage.Platform.Quality);
        bcm = new BroadcastManager();
        bcm.init(Object);
        sdkm = Get<SDKManager>();
        hpm = new HelpManager();
        hpm.init(Object);
        endingBeforeQuit = Stage.BeforeQuit("The game's data", endBeforeQuit);
    }

    public override void OnEnabled() => guard(() =>
    {
        allowLocalSync = true;
        xDebug.Log(Stage.Platform.Language);
        startTimeTrace();
        Nucleus.init();
        random = new Random(Stage.Random.Next());
        u = Get<UIEngine>();
        u.i = this;
        u.fpsUI?.Active = showFPS;
        if (allowAutoLng) clientLng = languageCode(Stage.Platform.Language);
        lng = new LngManager();
        // Players who have played on this device before see their language right from the start.
        lng.init(allowAutoLng ? Preferences.GetText(SpokenLanguage, clientLng) : clientLng, this);
        (Stage.Screens.Translate, Stage.Screens.NameOf, Stage.Screens.Arrange) = (lng.getText, lng.nameOf, lng.arrange);
        (Stage.Screens.FromRight, Fonts.Region) = (lng.isArabic, lng.region);
        waitingForMultiAccounts();
    });

    /// <summary>The preference that marks a log-out on this device. It is removed when the player has chosen an account.</summary>
    private const string LoggedOut = "loggedOut";

    /// <summary>
    /// Whether the start screen lists this device's accounts, together with the ways to get a new one.
    /// Until the player chooses, no stored account is opened.
    /// </summary>
    public volatile bool accountsListed;

    public void waitingForMultiAccounts()
    {
        guard(() => Database.restoreList(Stage.Platform.DataFolder));
        xDebug.Log($"玩家 accounts 存储 {Database.knownAccounts().ToLogString()}");
        findAccount();
        OnEnablePart2();
    }

    /// <summary>Lists the accounts of this device for the player to choose from, except those that belong to a different server.</summary>
    public void loadAccountsUI()
    {
        accountsListed = true;
        u.manualLoad();
        var accounts = offeredAccounts;
        while (accountsItemList.Count < accounts.Count) addAccountRow();
        xDebug.Log($"accountsItemList 数量 {accountsItemList.Count} accounts 数量 {accounts.Count}");
        for (var at = 0; at < accountsItemList.Count; at++)
        {
            var row = accountsItemList[at];
            row.Object.Active = at < accounts.Count;
            if (!row.Object.Active) continue;
            row.sourceData = accounts[at];
            row.updateUI();
        }
    }

    private void addAccountRow()
    {
        var row = Stage.Templates.Instantiate("accountRow", accountsItemList[0].Object.Parent);
        row.Name += accountsItemList.Count;
        accountsItemList.Add(row.Get<CtlAccountChoose>());
    }

    /// <summary>Continues with the account whose files are in the given folder.</summary>
    public void setPrefixAndContinue(string prefix)
    {
        hasChosenAccount = true;
        endAccountChoice();
        startAccountsUI.Active = false;
        d.beginNewKeys();
        d.changeFolder(prefix);
        openStoredAccount();
    }

    /// <summary>
    /// Continues the game's start with the account in the current folder. Clears the encryption key first: if one were left over
    /// from a refused registration, the game would damage this account's files with it.
    /// </summary>
    private void openStoredAccount()
    {
        u.waiting = true;
        r?.aeskey = "";
        dbExistChecked = dbFirstPartLoaded = dbSecondPartLoadRequested = dbSecondPartLoaded = initAsyncFinished = false;
        (cacheVIPLv, cacheVIPProcess) = (-1, -1);
    }

    /// <summary>Called when the server refuses the stored account: the player is told why, and chooses again.</summary>
    internal void refuseStoredAccount(BSONObject reply)
    {
        if (reply["failReason"]?.str == "authenticationFailed") d.refusedAccount = d.username;
        else showErrorInfo(reply);
        confirmedAccount = null;
        // An account with the wrong password needn't be listed, but any other may be opened later.
        if (offeredAccounts.Count > (d.refusedAccount is null ? 0 : 1)) loadAccountsUI();
        openAccountScreens();
    }

    /// <summary>
    /// Called when the player has an account to play with. Removes the mark of his last log-out, which would make the next start list
    /// the accounts again.
    /// </summary>
    private void endAccountChoice()
    {
        accountsListed = false;
        if (!Preferences.Has(LoggedOut)) return;
        Preferences.Remove(LoggedOut);
        Preferences.Save();
    }

    /// <summary>Switches to the files of the account in the given folder.</summary>
    public void useFolder(string prefix)
    {
        this.prefix = prefix;
        FileIO.persistentPath = persistentPath = FileIO.accountFolder(dataFolder, prefix);
        lng?.changeFolder();
    }

    public void OnEnablePart2()
    {
        try
        {
            dataFolder = Stage.Platform.DataFolder;
            useFolder(prefix);
            fio = new FileIO { i = this };
            fio.init();
            d = new Database();
            d.init(this);
            timeTrace("Start函数，完成变量初始化");
            enableFinished = true;
        }
        catch (Exception exception)
        {
            ExceptionHandler(exception);
            giveUp(exception);
        }
    }
}
