using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>One of the accounts on this device. The player can continue with it or remove it from the list; its files stay.</summary>
public class CtlAccountChoose : GameBehaviour
{
    [Scene("username")] public Text usernameText;
    [Scene] public SceneObject deleteBtn;

    public BSONObject sourceData;
    public string prefix;
    public string uuid;

    public virtual void updateUI()
    {
        usernameText.Value = sourceData["username"].str;
        (prefix, uuid) = (sourceData["prefix"].str, sourceData["uuid"].str);
        deleteBtn.Active = prefix != FileIO.FirstAccount;
    }

    public virtual void login() => i.openAccount(sourceData);

    /// <summary>
    /// Removes the account from the list if the player confirms it: nobody knows a guest's password, and other passwords may be forgotten.
    /// </summary>
    public virtual void askToDelete() =>
        u.ctlConfirmUI.ask(i.lng.getText(sourceData.HasField("isAuto") ? "DeleteGuest" : "DeleteAccount").Replace("[1]", u.getTypedText(usernameText.Value)), deleteData, "RemoveAccount");

    public virtual void deleteData()
    {
        var accounts = Database.knownAccounts();
        accounts.RemoveField(uuid);
        Preferences.Set("localAccounts", accounts.ToString());
        i.loadAccountsUI();
    }
}
