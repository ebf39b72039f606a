/*
 * Describes states of the session screens as a list handed to the base class Looks. An entry names
 * a screen and a state, and may add an action that brings the game into it and a second that
 * undoes this. The helpers below the list set up these states without a server, by writing to the
 * platform's options, the preferences and game.d. Options and preferences are shared between
 * entries, so an entry that calls Visit or Miss ends with GoHome.
 */
using Quorvel.Client;
using Quorvel.Engine;

namespace Quorvel.Tests;

public class SessionLooks() : Looks(
[
    new("startUI", "choices"),
    new("startUI", "accounts", game =>
    {
        (game.startInitUI.Active, game.startAccountsUI.Active) = (false, true);
        /// <summary>
        /// Zip ends with the shorter sequence, so just the first three rows are filled, with a
        /// short, a long and a Chinese name. The loop below hides the rest: of five rows, those at
        /// 3 and 4.
        /// </summary>
        foreach (var (row, name) in game.accountsItemList.Zip(["Konstantin", "Maximilian von Rotenburg", "小龙"]))
        {
            row.sourceData = Row.Of(("username", name), ("prefix", name), ("uuid", name));
            row.updateUI();
        }
        for (var at = 3; at < game.accountsItemList.Count; at++) game.accountsItemList[at].Object.Active = false;
    }),
    new("startUI", "below a locked city", game => Close(game, locked: true), game =>
    {
        game.On<CtlStartUI>("startUI").showChoices();
        // Clearing this one field is enough, because Close with locked: true has already set
        // refusedAccount and absentAccount to null.
        game.d.lockedAccount = null;
    }),
    new("lockedUI", "told", game => Close(game, locked: true)),
    new("lockedUI", "moved", game =>
    {
        Close(game, locked: true);
        game.d.vault = new PasswordVault(new WindowsKeyStore(""));
    }, game => game.d.vault = PasswordVault.ofFiles(game.dataFolder)),
    new("lockedUI", "refused", game => Close(game, refused: true)),
    new("lockedUI", "at home", game =>
    {
        // This look and the next two differ in two things: where the game runs and where the
        // account lies. Here the game is at a foreign address and the account at home; then the
        // game is at home and the account at Address; last, both say "own", but the world is
        // another one.
        Visit(game);
        Miss(game, "own");
    }, GoHome),
    new("lockedUI", "elsewhere", game => Miss(game, Address), GoHome),
    new("lockedUI", "in an old world", game => Miss(game, "own"), GoHome),
    new("otherKeyUI", "question", Visit, GoHome),
    new("confirmUI", "where a city lies", game =>
    {
        Visit(game);
        // The row has no server field, which on a visited server leads to the question instead of
        // opening the account.
        game.openAccount(Row.Of(("username", "Maximilian von Rot"), ("uuid", "id")));
    }, GoHome),
    new("loginUI", "empty"),
    new("loginUI", "full", game => Fill(game, "loginUI/userNameObj", "loginUI/passwordObj")),
    new("registerUI", "waiting", game => game.u.countryArray = null),
    new("registerUI", "full", game => Fill(game, "registerUI/userNameObj", "registerUI/passwordObj", "registerUI/invitationCode")),
    new("registerUI", "for a guest at home", game => Bind(game, true), game => Bind(game, false)),
    new("registerUI", "for a guest elsewhere", game =>
    {
        Visit(game);
        Bind(game, true);
    }, game =>
    {
        GoHome(game);
        Bind(game, false);
    }),
    new("quitUI", "question"),
    new("maintenanceUI", "closed"),
    new("maintenanceUI", "no server", game => game.r.maintenanceMsg = game.lng.getText("ServerUnavailable")),
    new("maintenanceUI", "told", game => game.r.maintenanceMsg = string.Join("\\n", Enumerable.Repeat(game.lng.getText("ClientVersionError"), 3))),
    new("maintenanceUI", "damaged world", game => game.r.maintenanceMsg = game.lng.getText("WorldDamaged").Replace("[1]", "/home/anna/.local/share/Quorvel")),
    new("maintenanceUI", "locked files", game => game.r.maintenanceMsg = game.lng.getText("FolderClosed").Replace("[1]", "/home/anna/.local/share/Quorvel")),
    new("vantorRedirectUI", "moved"),
])
{
    // Used both as the option in Visit and as the place in Miss, so both speak of the same server.
    private const string Address = "war.example.org:4311";

    /// <summary>Makes the game look as if it had been started with a server's address.</summary>
    private static void Visit(DataEngine game)
    {
        var options = ((PlainPlatform)game.Stage.Platform).Options;
        options["server"] = Address;
        options.Remove("ownServer");
    }

    // Reverses Visit and Miss in one go, so it fits entries that used either or both. The account
    // fields in game.d stay as they are until the next Close.
    private static void GoHome(DataEngine game)
    {
        ((PlainPlatform)game.Stage.Platform).Options["ownServer"] = "";
        Preferences.Remove("servers");
    }

    /// <summary>Makes the game look as if its only account were on a server that used to be at the given place.</summary>
    /// <param name="place">An address, or "own" for the game's own server.</param>
    private static void Miss(DataEngine game, string place)
    {
        // The value "key" matches the server field that Close writes into absentAccount; through
        // it the game finds the place that belongs to the account.
        Preferences.Set("servers", Row.Of((place, "key")).ToString());
        Close(game);
    }

    // Writes all three fields on each call, so nothing remains of an earlier look. With locked:
    // true only lockedAccount holds the name; without arguments only absentAccount is set.
    private static void Close(DataEngine game, bool locked = false, bool refused = false)
    {
        const string Name = "Maximilian von Rotenburg";
        (game.d.lockedAccount, game.d.refusedAccount) = (locked ? Name : null, refused ? Name : null);
        game.d.absentAccount = locked || refused ? null : Row.Of(("username", Name), ("server", "key"));
    }

    private static void Bind(DataEngine game, bool isGuest) => game.On<CtlRegisterUI>("registerUI").isBind = isGuest;

    private static void Fill(DataEngine game, params string[] fields)
    {
        foreach (var field in fields) game.On<InputField>(field).SetSilently("Maximilian von Rot");
    }
}
