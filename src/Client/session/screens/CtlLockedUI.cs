using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>Explains why an account on this device can't be opened, and what the player can do.</summary>
public class CtlLockedUI : GameBehaviour
{
    [Scene("accountName")] public Text nameText;
    [Scene("whatHelps")] public Text helpText;

    public override void OnEnabled()
    {
        nameText.Value = i.d?.refusedAccount ?? i.d?.lockedAccount ?? i.d?.absentAccount?["username"].str ?? "";
        helpText.Value = i.d?.refusedAccount is not null ? i.lng.getText("AccountRefused")
            : i.d?.absentAccount is { } account ? i.tellPlaceOf(account)
            : i.lng.getText(OperatingSystem.IsWindows() && Stage.Platform.KeepsSecrets ? "AccountLockedOnWindows" : "AccountLocked").Replace("[1]", Path.GetFileName(Database.keyFile(Stage.Platform.DataFolder)));
    }
}
