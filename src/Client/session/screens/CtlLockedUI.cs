using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>Explains why an account on this device can't be opened, and what the player can do.</summary>
public class CtlLockedUI : GameBehaviour
{
    [Scene("accountName")] public Text nameText;
    [Scene("whatHelps")] public Text helpText;

    public override void OnEnabled()
    {
        if (i.d is not { } d) return;
        nameText.Value = d.refusedAccount ?? d.lockedAccount ?? d.absentAccount?["username"].str ?? "";
        helpText.Value = d.refusedAccount is not null ? i.lng.getText("AccountRefused")
            : d.absentAccount is { } account ? i.tellPlaceOf(account)
            : i.lng.getText(d.vault.help).Replace("[1]", Path.GetFileName(Database.keyFile(Stage.Platform.DataFolder)));
    }
}
