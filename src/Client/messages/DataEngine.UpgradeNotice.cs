namespace Quorvel.Client;

public partial class DataEngine
{
    /// <summary>Tells players who know the game what is new, once for each version of the program.</summary>
    public virtual void checkUpgradeNotice()
    {
        var notice = preferLng switch { "CN" => u.CNUpgradeNotice, "EN" => u.ENUpgradeNotice, "TW" => u.TWUpgradeNotice, _ => null };
        var noticed = clientVersion + "UpgradeNoticed";
        if (notice is null || player["notice"]["n33bFinished"] is not { b: true } || player[noticed] is { b: true }) return;
        player.SetField(noticed, true);
        notice.Active = true;
    }
}
