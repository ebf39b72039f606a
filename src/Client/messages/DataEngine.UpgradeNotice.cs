namespace Quorvel.Client;

public partial class DataEngine
{
    /// <summary>Tells players who have played an older version what is new in this one. Each player is told only once.</summary>
    public virtual void checkUpgradeNotice()
    {
        var notice = preferLng switch { "CN" => u.CNUpgradeNotice, "EN" => u.ENUpgradeNotice, "TW" => u.TWUpgradeNotice, _ => null };
        var (noticed, known) = (clientVersion + "UpgradeNoticed", player["notice"]);
        // Nothing in this version is new to a player who begins with it.
        if (!player.Flag("tutorialFinished") && !known.Flag("n33bFinished")) known?.SetField(noticed, true);
        if (notice is null || !known.Flag("n33bFinished") || known.Flag(noticed) || player.Flag(noticed)) return;
        // Something else is being shown, and this notice can wait until the next start.
        if (u.tellsNews) return;
        player.SetField(noticed, true);
        // The field above stays on this device. Only the record of notices reaches the player's other devices, so it needs the field, too.
        known.SetField(noticed, true);
        notice.Active = true;
    }
}
