using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>
/// Finds out which of this device's accounts are on the server that the game has reached. An
/// account's id and password are sent only to the server that the account is on.
/// </summary>
public partial class DataEngine
{
    [Scene] public SceneObject otherKeyUI;

    /// <summary>Whether the game has accepted this server: see <see cref="meetServer"/>.</summary>
    private bool isServerMet;

    /// <summary>The server's known key, if the player has accepted that the server now shows a different one. Null otherwise.</summary>
    private string replacedKey;

    /// <summary>The id of an account that doesn't name its server. It is set when the player says that the account is on this server.</summary>
    private string confirmedAccount;

    private bool hasChosenAccount;

    /// <summary>The id of the last account whose city the game has left because the server refused it.</summary>
    private static string leftAccount;

    internal bool isOwnServer => serverPlace == KnownServers.Own;

    /// <summary>The key of the text that says why a guest should register. The game's own server can be reached only from this device.</summary>
    internal string registerTip => isOwnServer ? "RegisterHereTip" : "RegisterTip";

    /// <summary>The server's address as the player entered it, or "own" for the program's own server.</summary>
    internal string serverPlace => Stage.Platform.Option("ownServer") is null && Stage.Platform.Option("server") is { } server && ServerAddress.TryParse(server, out var address)
        ? address.ToString() : KnownServers.Own;

    /// <summary>The server's key, or, until the server has answered, the key that it had last time.</summary>
    private string serverKey => r is { serverKey: not "" } ? r.serverKey : KnownServers.KeyAt(serverPlace);

    /// <summary>Whether the account is known to be only on other servers.</summary>
    internal bool liesElsewhere(BSONObject account) =>
        account["server"]?.str is { } keys && !(serverKey is { Length: > 0 } key && keys.Contains(key)) && !(replacedKey is not null && keys.Contains(replacedKey));

    /// <summary>
    /// Whether this is an account that doesn't name its server, and the player has yet to confirm that it is on
    /// this one. On the program's own server, he isn't asked, because the game assumes that such accounts are there.
    /// </summary>
    private bool mayLieHere(BSONObject account) => account["server"] is null && !isOwnServer && account["uuid"].str != confirmedAccount;

    private bool liesHere(BSONObject account) => !liesElsewhere(account) && !mayLieHere(account);

    /// <summary>The accounts on this device that the player can choose from.</summary>
    private List<BSONObject> offeredAccounts => [.. Database.knownAccounts().list.Where(account => !liesElsewhere(account) && (isServerMet || !mayLieHere(account)))];

    /// <summary>
    /// Lists the accounts if the player has logged out or must choose between several. Otherwise, the
    /// game continues with the only account that is known to be on this server, if there is one.
    /// </summary>
    private void findAccount()
    {
        var offered = offeredAccounts;
        var own = offered.FindAll(liesHere);
        // A city that the game has just left is tried again even if there are others. If it is still refused, the player learns why.
        if (own.Find(static account => account["uuid"].str == leftAccount) is { } left) own = [left];
        if (own.Count > 1 || offered.Count > 0 && Preferences.GetNumber(LoggedOut) == 1 || own.Count == 0 && offered.Count > 1) loadAccountsUI();
        else prefix = own.Count == 1 ? own[0]["prefix"].str : "";
    }

    /// <summary>
    /// Returns whether the game may continue with this server. If a known address shows a different key, an
    /// impostor may have taken the server's place and could read everything that is sent, so the player decides.
    /// </summary>
    private bool meetServer()
    {
        if (isServerMet) return true;
        var known = KnownServers.KeyAt(serverPlace);
        if (!isOwnServer && known != "" && known != r.serverKey && replacedKey is null)
        {
            otherKeyUI.Active = true;
            return false;
        }
        isServerMet = true;
        // If the server has shown the expected key, its accounts have already been found.
        if (known != r.serverKey && !hasChosenAccount) findAccountAnew();
        return true;
    }

    private void findAccountAnew()
    {
        d.listOwner();
        if (accountsListed) loadAccountsUI();
        else findAccount();
        if (!accountsListed) d.changeFolder(prefix);
    }

    /// <summary>Called when the player continues although a known server shows a different key.</summary>
    internal void acceptServer()
    {
        replacedKey = KnownServers.KeyAt(serverPlace);
        u.waiting = !accountsListed;
    }

    /// <summary>Continues with the account. If it isn't known to be on this server, the player must first confirm that it is.</summary>
    public void openAccount(BSONObject account)
    {
        if (mayLieHere(account)) askWhere(account);
        else setPrefixAndContinue(account["prefix"].str);
    }

    private void askWhere(BSONObject account) =>
        u.ctlConfirmUI.ask(lng.getText("LiesHere").Replace("[1]", u.getTypedText(account["username"].str)).Replace("[2]", serverPlace), () =>
        {
            confirmedAccount = account["uuid"].str;
            u.startUI.Get<CtlStartUI>().hideChoices();
            setPrefixAndContinue(account["prefix"].str);
        }, answer: "BtnLiesHere");

    /// <summary>
    /// Called when no account is known to be on this server. If exactly one account could be on it, asks
    /// the player whether it is. If all accounts are on other servers, tells him where his city is.
    /// </summary>
    private void tellWhereAccountsLie()
    {
        var offered = offeredAccounts;
        if (!accountsListed && offered.Count == 1 && mayLieHere(offered[0])) askWhere(offered[0]);
        else if (offered.Count == 0) d.absentAccount = Database.knownAccounts().list.FirstOrDefault();
    }

    internal string tellPlaceOf(BSONObject absentAccount) => KnownServers.PlaceOf(absentAccount["server"].str) switch
    {
        null => lng.getText("AccountRefused"),
        KnownServers.Own => lng.getText(isOwnServer ? "AccountInOldWorld" : "AccountAtHome"),
        var address => lng.getText("AccountElsewhere").Replace("[1]", address),
    };
}
