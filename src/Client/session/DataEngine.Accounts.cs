using System.Collections;
using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>How the player gets an account: as a guest, by registration, or by a log-in. A guest's account can get a name later.</summary>
public partial class DataEngine
{
    private Routine accountRequest;

    /// <summary>The invitation code of the form that was sent last.</summary>
    private string enteredInvitation = "";

    /// <summary>Asks the server for a guest account.</summary>
    public virtual void autoRegister()
    {
        r.autoRegister();
        awaitAccount();
    }

    public virtual void register(string username, string password, string invitationCode, string nation, int longitude, int latitude)
    {
        enteredInvitation = invitationCode;
        r.register(identity(username, password, invitationCode, nation, longitude, latitude));
        awaitAccount();
    }

    /// <summary>
    /// More log-in forms, sent one after another while the server refuses the password. They contain it as older clients sent it when players registered: these
    /// clients kept what the keyboard typed, and cut long passwords.
    /// </summary>
    internal Queue<BSONObject> otherForms = [];

    private BSONObject nextForm;

    /// <summary>Whether the game is logging in again by itself.</summary>
    private bool returns;

    /// <summary>Why the server has refused to let the game log in again by itself; otherwise null.</summary>
    private BSONObject returnRefusal;

    public virtual void login(string username, string password)
    {
        r.login(Row.Of(("username", username), ("password", password)));
        awaitAccount();
    }

    /// <summary>
    /// Called when the stored database can't be read, or when the player has continued on
    /// another device: everything is fetched from the server again.
    /// </summary>
    private void logInAgain()
    {
        needReLogin = continueInit = syncInited = syncFirstInit = false;
        entry++;
        stopPlaying();
        u.waiting = true;
        login(d.username, d.password);
        returns = true;
        // The database that comes with the log-in has no lists of cities yet. If they are already waiting to be made, that wait ends: two threads that make
        // them at once would disturb each other.
        if (!fileLoaded) return;
        cityCache.Stop();
        cityCache = Run(buildCityCache());
    }

    /// <summary>Waits for the reply about an account, and opens the city or, after a refusal, the account screens.</summary>
    public virtual IEnumerator checkReginResult()
    {
        while (string.IsNullOrEmpty(r.reginResultStr)) yield return null;
        var job = new Gear("method", checkReginResultThread);
        job.run();
        while (!job.gearUp) yield return null;
        if (allowDebug) xDebug.Log(u.getRedText("regin 处理结束 "));
        if (reginResult) yield return enterGame();
        else if (nextForm is { } form)
        {
            r.login(form);
            yield return checkReginResult();
        }
        else if (returnRefusal is not null && u.sceneLoaded) leaveRefusedCity();
        else if (returnRefusal is not null) refuseStoredAccount(returnRefusal);
        else openAccountScreens();
    }

    public virtual void checkReginResultThread()
    {
        // Take the text and clear it in one step, because the reply to a newer request may come while this one is being handled.
        var text = Interlocked.Exchange(ref r.reginResultStr, null);
        (reginResult, returnRefusal) = (false, null);
        try
        {
            var reply = new BSONObject(text);
            nextForm = takeOtherForm(reply);
            if (succeeded(reply))
            {
                takePlayer(reply["player"]);
                reginResult = true;
                checkInvitation();
                if (allowDebug) xDebug.Log("服务器当前时间" + d.serverTime + " " + u.getGreenText(d.uuid + "注册/登录成功"));
            }
            else if (nextForm is null && returns) returnRefusal = reply;
            else if (nextForm is null)
            {
                if (allowDebug) xDebug.Log(u.getRedText("注册/登录失败"));
                showErrorInfo(reply);
                // A city on this device may open later, so the player has to see it on the start screen.
                if (reply["failReason"]?.str == "serviceUnavailable" && offeredAccounts.Count > 0) Stage.Post(loadAccountsUI);
            }
        }
        catch (Exception exception)
        {
            ExceptionHandler(exception);
            if (returns) returnRefusal = Row.Of(("request", "failed"));
            else u.toast(lng.getText("unknownError"), "red");
        }
    }

    /// <summary>Returns the form to send instead of a refused one, or null if there is none left.</summary>
    private BSONObject takeOtherForm(BSONObject reply)
    {
        var forms = otherForms;
        if (reply["failReason"]?.str != "authenticationFailed") forms.Clear();
        return forms.TryDequeue(out var form) ? form : null;
    }

    private void takePlayer(BSONObject received)
    {
        var player = received["playerInfo"];
        d.openFolder(player["uuid"].str);
        lock (Database.gate)
        {
            var db = received.ToXSONObject();
            lng.forgetMissing(db["playerInfo"]["lngVersions"]);
            db.path = "$";
            XSONObject.initWriteSignals();
            XSONObject.setAllWritable();
            d.db = db;
            // The received database already contains the changes that these keys stand for.
            ramSynckeys = BSONObject.obj;
            (d.serverTime, d.timer) = (player["serverTime"].n, 0);
            (d.uuid, d.username, d.password) = (player["uuid"].str, player["username"].str, player["password"].str);
            (cacheVIPLv, cacheVIPProcess) = (-1, -1);
            sync = new Sync();
            sync.initSync(this);
        }
        syncLocalDBThread();
        d.writeAuthToFile();
        d.setDefaultAccount(d.uuid, d.username, d.password);
        d.settle(d.uuid);
        endAccountChoice();
    }

    /// <summary>Tells the player if the invitation code was wrong, which doesn't stop the registration.</summary>
    private void checkInvitation()
    {
        if (enteredInvitation != "" && d.db.Text("interact", "invitationCode") == "") u.toast(lng.getText("InvitationIgnored"), "red");
        enteredInvitation = "";
    }

    /// <summary>Runs <see cref="checkReginResult"/> for the newest request about an account, and stops it for an older one.</summary>
    private void awaitAccount()
    {
        accountRequest?.Stop();
        returns = false;
        accountRequest = Run(checkReginResult());
    }

    private static BSONObject identity(string username, string password, string invitationCode, string nation, int longitude, int latitude) => Row.Of(
        ("username", username), ("password", password), ("invitationCode", invitationCode), ("nation", nation), ("longitude", longitude), ("latitude", latitude));
}
