/*
 * Gathers five sections of the player database through a Gear, strips private fields and long
 * reports, and sends the rest over the game server's link.
 */
namespace Quorvel.Client;

/// <summary>Every third battle the server gets to know how strong players of this honor are.</summary>
public partial class DataEngine
{
    public virtual void uploadSample()
    {
        var battles = d.db.Int("battles", "battleCount");
        // Counts such as 3 and 6 pass, and so does 0.
        if (battles % 3 != 0) return;
        xDebug.LogError($"battleCount {battles} generateSingularSample");
        generateSingularSample();
        analysisEvent("UploadSingularSample", "", "", getPlayerHonor());
    }

    public virtual void generateSingularSample() => new Gear("method", generateSingularSampleThread).run();

    public virtual void generateSingularSampleThread()
    {
        var sample = BSONObject.obj;
        // One lock spans all five sections, so code that takes the same lock can't change one
        // between two of them.
        lock (Database.gate)
            foreach (var name in new[] { "playerInfo", "units", "battles", "strategies", "buff" }) sample.AddField(name, d.db[name].ToBSONObject());
        foreach (var secret in new[] { "password", "permKey", "memKey", "syncKeys" }) sample["playerInfo"].RemoveField(secret);
        sample["battles"].RemoveField("attackReports");
        sample["battles"].RemoveField("defenseReports");
        r.uploadSingularSample(sample);
    }
}
