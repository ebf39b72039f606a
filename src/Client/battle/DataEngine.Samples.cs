namespace Quorvel.Client;

/// <summary>
/// Sends the player's record before every third battle. A server could learn from these records how strong players with a given honor usually
/// are, but ours ignores them.
/// </summary>
public partial class DataEngine
{
    private static readonly string[] unsampled = ["attackReports", "defenseReports", .. Banneroll.Secrets];

    public virtual void uploadSample()
    {
        var battles = d.db.Int("battles", "battleCount");
        if (battles % 3 != 0) return;
        xDebug.LogError($"battleCount {battles} generateSingularSample");
        generateSingularSample();
        analysisEvent("UploadSingularSample", "", "", getPlayerHonor());
    }

    public virtual void generateSingularSample() => new Gear("method", generateSingularSampleThread).run();

    public virtual void generateSingularSampleThread()
    {
        var sample = BSONObject.obj;
        foreach (var name in new[] { "playerInfo", "units", "battles", "strategies", "buff" })
            lock (Database.gate)
            {
                var (section, copy) = (d.db[name], BSONObject.obj);
                foreach (var field in section.keys.Except(unsampled)) copy.AddField(field, section[field].ToBSONObject());
                sample.AddField(name, copy);
            }
        r.uploadSingularSample(sample);
    }
}
