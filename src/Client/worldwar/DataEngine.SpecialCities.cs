namespace Quorvel.Client;

/// <summary>The special cities, which are worth more points than the other cities of the world.</summary>
public partial class DataEngine
{
    public virtual bool isCityInSpecialList(string id) => d.db.At("gameSettings", "worldWarSettings", "specialCityList")?.HasField(id) == true;
    public virtual int getSpecialCityScore() => d.db.Int("gameSettings", "worldWarSettings", "specialCityScore");
}
