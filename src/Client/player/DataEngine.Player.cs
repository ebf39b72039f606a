using System.Globalization;

namespace Quorvel.Client;

/// <summary>The player's id and nation, the version of his copy of the game settings, and dates as keys for the analytics log.</summary>
public partial class DataEngine
{
    public virtual string getUUID() => player["uuid"].str;

    public virtual string getPlayerNation() => player["nation"].str;

    public virtual int getGameSettingsVersion() => d.db["gameSettings"]?["version"] is { } version ? version.GetNumber() : 0;

    public virtual string getDateKey(long currentMilli) => DateTime.UnixEpoch.AddMilliseconds(currentMilli).ToString("yyyyMMdd", CultureInfo.InvariantCulture);

    public virtual string getRetentionDateKey() => getDateKey(player["createTime"].GetNumber()) + "-" + getDateKey(d.serverTime);
}
